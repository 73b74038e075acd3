/*
 * Turns a unit that already stands in the level into an enemy of the waves. Enlist sends its
 * arguments to the peers as a buffered call; InitEnemyAI then enters the unit in the director's
 * list of living enemies, scales its health, puts it on the aliens' side and gives it a
 * destination. The flag isEnlisted lets this happen only once for a unit.
 */
#include "game/match/waves/WaveEnemy.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/TalvecAISystem.h"

void WaveEnemy::Describe(ClassOf<WaveEnemy>& it) {
    it.Remote("InitEnemyAI", &WaveEnemy::InitEnemyAI, From::Master);
}

void WaveEnemy::Enlist(Vector3 destination, bool run, float hpBonus, float damageBonus, bool delayWalking) {
    Call(To::AllBuffered, &WaveEnemy::InitEnemyAI, destination, run, hpBonus, damageBonus, delayWalking);
}

void WaveEnemy::InitEnemyAI(Vector3 destination, bool run, float hpBonus, float damageBonus,
                            bool delayWalking) {
    using enum TalvecAISystem::MovementState;
    // If either bonus is NaN or infinite, so is the sum, hence one test covers both.
    if (isEnlisted || !GameControllerBase::instance || !IsPlausible(destination) ||
        !std::isfinite(hpBonus + damageBonus))
        return;
    WaveManager& director = *GameControllerBase::instance->waveManager;
    TalvecAISystem& unit = *object.Get<TalvecAISystem>();
    AddOnce(director.aliveEnemies, Ref<ZelvorActor>(unit));

    isEnlisted = true;
    // A bonus of 0.5 turns 100 into 150. One of -50 would give -4900, so the result is raised to
    // 1.
    unit.CurrentHealth = unit.StartingHealth =
        std::max(RoundToEven(unit.StartingHealth * (1.0 + hpBonus)), 1);
    unit.damageBonus = damageBonus;
    if (unit.StartingMovementState == Walk)
        unit.StartingMovementState = unit.CurrentMovementState = run ? Run : Walk;

    unit.teamId = TalvecAISystem::AlienTeam;
    unit.notifyAttack = false;
    unit.SetRelationToPlayers(TalvecAISystem::RelationType::Enemy);
    unit.SetAsAlien();

    unit.defaultTargetPosition = destination;
    if (GameControllerProtect::Escort() || ModeNow().prey == ModeTraits::Prey::EachAnyPlayer)
        unit.defaultTargetTransform = director.target;
    unit.goToTheBase = !delayWalking;
    // A delayed unit is first sent to where it stands, and gets going by the call below.
    unit.TalvecEventsManagerComponent->SetDestinationPosition(delayWalking ? transform.Position()
                                                                           : destination);
    if (delayWalking)
        unit.EnableGoingToTheBaseDelayed(run ? 2 : 4);
}
