/*
 * Lets a nest give birth on the master, by the clock of the wave or in bursts when it is hit or a
 * player comes near. Either way starts the birth clip on all peers; the clip's event, or the lack
 * of an animator, leads to Spawn, which goes on only on the master and picks a boss or an ordinary
 * alien of the current wave. Corruptors take another path: they are created over the network
 * without a clip, and then each peer gives its copy the same orders.
 */
#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/GameControllerConquer.h"
#include "game/units/TalvecAIEventsManager.h"

void AlienSpawner::OnFrame() {
    if (IsDead || !network->Room().IsMaster() || !GameControllerBase::IsRunning())
        return;
    WaveManager& waves = *GameControllerBase::instance->waveManager;
    bossesTimer -= FrameTime();
    if (mode == SpawnerMode::Independent && spawn && spawnerLevel >= 1)
        BreedByTheClock(waves);
    if (selfDefense)
        DefendItself();
    if (spawnerLevel >= 2 && ModeNow().isAgainstHive)
        BreedCorruptors(waves);
}

void AlienSpawner::BreedByTheClock(const WaveManager& waves) {
    // The countdown stands last, so it rests while the wave isn't spawning.
    if (waves.state != WaveManager::Spawnstate::Spawning ||
        (firstEnemySpawned && AppSettings::instance->OnlyOneEnemy) || (counter -= FrameTime()) > 0)
        return;
    firstEnemySpawned = true;
    // Rolls below 0.5 count as 0.5: with 4 seconds between enemies, a roll of -1.3 gives 4.5
    // seconds and one of 1.5 gives 5.5.
    counter = std::max(dice->Float(-2, 2), 0.5f) + waves.CurrentWave().secondsBetweenEnemies;
    StartAnimation();
}

void AlienSpawner::DefendItself() {
    constexpr float BurstSeconds = 7, BroodEvery = 1.5f, Fatigue = 0.12f, SenseEvery = 2, Threatening = 25;
    if (justDamaged) {
        // Each earlier brood lengthens the wait by 0.12 of 1.5 seconds: 1.5, then 1.68, 1.86, 2.04
        // and so on.
        justDamaged = (justDamagedTimer += FrameTime()) <= BurstSeconds;
        // Else it could hold out for ever against a lone player.
        if ((selfDefenseSpawnTimer += FrameTime()) > BroodEvery * (1 + Fatigue * defensiveBroods)) {
            selfDefenseSpawnTimer = 0;
            ++defensiveBroods;
            StartAnimation();
        }
    }
    if ((senseThreatTimer += FrameTime()) <= SenseEvery)
        return;
    senseThreatTimer = 0;
    for (const Ref<ZelvorCharacter>& player : GameControllerBase::instance->players)
        if (player && Distance(player->transform.Position(), transform.Position()) < Threatening)
            justDamaged = true;
}

void AlienSpawner::StartAnimationNetworked() {
    if (IsDead || !object.IsActive())
        return;
    if (const Ref<Animator> anim = object.GetBelow<Animator>())
        anim->Set("Spawn", true);
    else
        Spawn();
}

void AlienSpawner::Spawn() {
    if (IsDead || !network->Room().IsMaster())
        return;
    GaveBirth.Raise();
    if (!GameControllerBase::IsRunning())
        return;
    const Wave& wave = GameControllerBase::instance->waveManager->CurrentWave();
    const bool isChoosy = !allowedEnemies.empty();
    // A nest with its own list of kinds ignores how many the wave has left. If none of the wave's
    // bosses is on that list, the permission stays and an ordinary alien is tried below.
    if (spawnerLevel >= 2 && canSpawnBosses && (isChoosy || wave.bossesToSpawn > 0)) {
        std::vector<std::string> bosses;
        for (const WaveBoss& boss : wave.bossTypes)
            bosses.push_back(boss.enemyType);
        if (SpawnOneOf(bosses)) {
            canSpawnBosses = false;
            return;
        }
    } else if (spawnerLevel >= 2 && !canSpawnBosses && bossesTimer <= 0) {
        // This birth still brings an ordinary alien; the boss comes with the next one at the
        // earliest. The timer restarts with the permission, not with the boss's birth.
        canSpawnBosses = true;
        bossesTimer = timeBetweenBosses;
    }
    if (isChoosy || wave.enemiesToSpawn > 0)
        SpawnOneOf(wave.enemyTypes);
}

// Takes its own copy of the kinds, as it strikes out those that aren't allowed. False means that
// nothing was born or counted.
bool AlienSpawner::SpawnOneOf(std::vector<std::string> kinds) {
    if (!allowedEnemies.empty())
        std::erase_if(kinds,
                      [&](const std::string& kind) { return std::ranges::count(allowedEnemies, kind) == 0; });
    if (kinds.empty() || spawnPositions.empty())
        return false;
    WaveManager& waves = *GameControllerBase::instance->waveManager;
    // Bosses too: every death is taken off again.
    ++waves.pendingToKill;
    const std::string& kind = dice->Pick(kinds);
    const std::vector<Ref<SceneObject>> places = BirthplacesOf(kind);
    waves.SpawnEnemy(kind, dice->Pick(places), nullptr, false);
    return true;
}

// Keeps the places that have a point of the paths for this kind of agent within 2 units. Without
// an agent, or if no place fits, it returns them all, so the caller can pick as long as the nest
// has a place.
std::vector<Ref<SceneObject>> AlienSpawner::BirthplacesOf(const std::string& kind) const {
    constexpr float Beside = 2;
    const Ref<SceneObject> alien = Template(kind);
    const Ref<Agent> agent = alien ? alien->Get<Agent>() : nullptr;
    std::vector<Ref<SceneObject>> places = spawnPositions;
    std::erase_if(places, [&](const Ref<SceneObject>& place) {
        return agent && !Paths::instance->NearestPoint(place->transform.Position(), Beside, agent->kind);
    });
    return places.empty() ? spawnPositions : places;
}

// ---- Corruptors

void AlienSpawner::BreedCorruptors(WaveManager& waves) {
    constexpr int MostCorruptors = 3;
    const Ref<GameControllerConquer> conquer =
        GameControllerBase::instance->object.Get<GameControllerConquer>();
    // While Conquer holds corruptors back, the countdown rests too.
    if ((conquer && conquer->GetConquerDisableCorruptos(false)) || (corruptorCounter -= FrameTime()) > 0)
        return;
    // Set before the checks below, so a try that fails, as with three corruptors alive, costs a
    // full interval as well.
    corruptorCounter = corruptorTimer;
    if (waves.CountAliveCorruptors() < MostCorruptors && waves.target && !spawnPositions.empty())
        SpawnCorruptor(waves);
}

void AlienSpawner::SpawnCorruptor(WaveManager& waves) {
    const Transform& place = dice->Pick(spawnPositions)->transform;
    const Ref<SceneObject> corruptor =
        network->Create("Corruptor", place.Position(), place.Rotation(), OwnedBy::Room);
    // The chance is rolled once here and sent along; peers that rolled for themselves could give
    // their copies different orders.
    Call(To::All, &AlienSpawner::InitSpawnerEnemyAI, corruptor->Get<ZelvorActor>()->id,
         waves.target->transform.Position(), true, dice->Float());
}

void AlienSpawner::InitSpawnerEnemyAI(int actorId, Vector3 target, bool run, float chance) {
    constexpr float Nearby = 20;
    const Ref<ZelvorActor> actor = Find(actorId);
    if (!actor || !actor->talvecRef || !IsPlausible(target))
        return;
    TalvecAISystem& alien = *actor->talvecRef;
    if (GameControllerBase::instance)
        GameControllerBase::instance->waveManager->AddAliveCorruptor(alien);
    if (run)
        alien.CurrentMovementState = UnitTuning::MovementState::Run;
    alien.defaultTargetPosition = target;

    // The newcomer is left out, or it might count as its own guard.
    const bool isGuarded = std::ranges::any_of(
        livingActors->Within(transform.Position(), Nearby), [&](const Ref<ZelvorActor>& other) {
            return other != actor && other->actorNameId == ActorNameId::Ingenalvus;
        });
    TalvecAIEventsManager& orders = *alien.TalvecEventsManagerComponent;
    // With no Ingenalvus near the nest, a chance of 0.3 makes it stay as a guard and 0.7 sends it
    // to the target; with one there, it goes in any case.
    if (isGuarded || chance > 0.5f) {
        orders.SetDestinationPosition(target);
        return;
    }
    alien.goToTheBase = false;
    // A guard stands still on purpose.
    alien.ExplodeIfNotMoving = false;
    orders.ChangeWanderType(UnitTuning::WanderType::Dynamic);
    orders.ChangeBehavior(UnitTuning::CurrentBehavior::Companion);
    orders.CompanionGuardPosition(alien.transform.Position());
}
