/*
 * Runs the finale of a Survival match from an operator's keys or from calls by name. The friends
 * and the swarm each come from a routine that creates one unit, waits a random time and goes on.
 * The friends use up `unitsToSpawn` and `spawnPoints`, which all runs of that routine share, while
 * the swarm goes through the match's `WaveManager`. Bringing the friends or the ship also directs
 * the spectator's dolly.
 */
#include "game/effects/cinematics/SurvivalCinematicController.h"

#include <array>

#include "engine/input/Input.h"
#include "engine/maths/Vector.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/effects/cinematics/OperatorsDolly.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/match/modes/StageConfig.h"

void SurvivalCinematicController::Describe(ClassOf<SurvivalCinematicController>& it) {
    it.Field("unitsToSpawn", &SurvivalCinematicController::unitsToSpawn);
    it.Field("spawnPoints", &SurvivalCinematicController::spawnPoints);
    it.Field("enemySpawnPoints", &SurvivalCinematicController::enemySpawnPoints);
    it.Field("numberOfUnitsToSpawn", &SurvivalCinematicController::numberOfUnitsToSpawn);
    it.Field("randomSpawnOrder", &SurvivalCinematicController::randomSpawnOrder);
    it.Field("unitTypesBeforeMech", &SurvivalCinematicController::unitTypesBeforeMech);
    it.Field("spawnMech", &SurvivalCinematicController::spawnMech);
    it.Field("minSpawnTime", &SurvivalCinematicController::minSpawnTime);
    it.Field("maxSpawnTime", &SurvivalCinematicController::maxSpawnTime);
    it.Field("externalControlEnabled", &SurvivalCinematicController::externalControlEnabled);
    it.Field("battleCenter", &SurvivalCinematicController::battleCenter);
    it.Method("SpawnFinalArmy", &SurvivalCinematicController::SpawnFinalArmy);
    it.Method("SpawnFinalEnemyArmy", &SurvivalCinematicController::SpawnFinalEnemyArmy);
}

// With two points or fewer the goal is this object itself.
void SurvivalCinematicController::OnCreated() {
    // The friends may have used all points by the time the swarm comes.
    swarmsGoal = spawnPoints.size() > 2 ? spawnPoints[2] : Ref<SceneObject>(object);
}

// Each kind that may come is listed once, however many are left of it: 5 of one and 1 of another
// make two entries. The result points into `unitsToSpawn`, so the caller can count it down, and it
// holds only as long as that vector is not resized.
SurvivalCinematicController::Units* SurvivalCinematicController::DrawKind() {
    std::vector<Units*> left;
    for (Units& kind : unitsToSpawn)
        if (kind.numberToSpawn > 0 && (spawnMech || kind.name != "Mech"))
            left.push_back(&kind);
    return left.empty() ? nullptr : dice->Pick(left);
}

// Calling the friends twice runs two of these side by side on the same lists. That works because
// the kind and the point are picked anew after each wait; keep no pointer or iterator across the
// `co_await`.
Routine SurvivalCinematicController::SpawnFinalArmyWithDelay() {
    for (int slot = 0; slot < numberOfUnitsToSpawn; ++slot) {
        Units* kind = DrawKind();
        // There may also be no kind when only "Mech" is left and `spawnMech` is still off; the
        // routine then ends with units to spare.
        if (!kind || spawnPoints.empty())
            co_return;
        // In fixed order it takes the first point each time, and erasing it moves the next one up.
        const auto point =
            spawnPoints.begin() + (randomSpawnOrder ? dice->Int(0, int(spawnPoints.size())) : 0);
        // The point has to be used before it is erased, as erasing invalidates the iterator.
        MaterializeStructure(kind->name, (*point)->transform);
        spawnPoints.erase(point);
        // With `unitTypesBeforeMech` at 2, the second kind to reach 0 turns `spawnMech` on, so
        // "Mech" can come from the next draw on.
        if (--kind->numberToSpawn == 0 && ++unitTypesFinished >= unitTypesBeforeMech)
            spawnMech = true;
        co_await Seconds(dice->Float(minSpawnTime, maxSpawnTime));
    }
}

void SurvivalCinematicController::MaterializeStructure(const std::string& name, const Transform& spawnPoint) {
    network->Create(name, spawnPoint.Position(), spawnPoint.Rotation());
    network->Create("MaterializeSFX", spawnPoint.Position(), spawnPoint.Rotation());
    SoundManager::instance->PlayMaterialize();
}

// With waits of 0.3 to 0.7 seconds, the 25 enemies take at least 7.5 seconds to come. The state of
// the match is checked before each one, so the swarm stops growing once the match has ended.
Routine SurvivalCinematicController::SpawnFinalEnemyArmyWithDelay() {
    constexpr int Swarm = 25;
    // The first kind is listed twice to give it two of the three entries in the draw.
    constexpr std::array Kinds{"BugModel2AI", "Arthromahre", "BugModel2AI"};
    const Ref<WaveManager> director =
        GameControllerBase::instance ? GameControllerBase::instance->waveManager : nullptr;
    if (!director)
        co_return;
    director->target = swarmsGoal;
    for (int i = 0; i < Swarm && AppSettings::instance->gameState != GameState::GameEnded; ++i) {
        // Each enemy of the swarm is added to the director's count of those still to be killed,
        // one by one, so a swarm cut short adds only those that came.
        ++director->pendingToKill;
        director->SpawnEnemy(dice->Pick(Kinds), dice->Pick(enemySpawnPoints), nullptr, false);
        co_await Seconds(dice->Float(minSpawnTime, maxSpawnTime));
    }
}

void SurvivalCinematicController::OnFrame() {
    if (!externalControlEnabled)
        return;
    OperatorsDolly::ReadKeys();
    const bool callsSwarm = input->Get(Key::I).wentDown, callsFriends = input->Get(Key::P).wentDown;
    // Lessons go off before either army starts.
    if ((callsSwarm || callsFriends) && PlaceRules::instance)
        PlaceRules::instance->hasLessons = false;
    if (callsSwarm)
        SpawnFinalEnemyArmy();
    if (callsFriends) {
        SpawnFinalArmy();
        OperatorsDolly::LookAt(battleCenter);
        OperatorsDolly::MoveTo(0);
    }
    // Only the room's master brings the ship, which belongs to the room and not to a player.
    if (input->Get(Key::O).wentDown && network->Room().IsMaster())
        BringShip();
}

// An earlier ship is removed first, so pressing the key again replaces it. The new one comes at
// the main base of the last stage, or at `battleCenter` when there is no Survival controller or it
// has no stages.
void SurvivalCinematicController::BringShip() const {
    if (const Ref<SceneObject> old = FindByName("ExtractionShip(Clone)"))
        network->Destroy(*old);
    const Ref<GameControllerSurvival> survival = FindFirst<GameControllerSurvival>();
    const Ref<SceneObject> pad =
        survival && !survival->stages.empty() ? survival->stages.back()->mainBase : battleCenter;
    // The offset runs along the world's forward axis and the ship is not turned, whichever way the
    // pad faces.
    const Ref<SceneObject> ship =
        network->Create("ExtractionShip", pad->transform.Position() + Vector3::Forward * 2,
                        Quaternion::Identity, OwnedBy::Room);
    const Ref<SceneObject> hull = ship->FindChild("Body");
    OperatorsDolly::LookAt(hull);
    OperatorsDolly::MoveTo(0);
}
