/*
 * Decides what a unit does in each frame and carries it from one state to the next. Behave picks a
 * behavior; those that fight go through Fight, which drops lost targets and looks for obstructions
 * before Chase moves and attacks. Engage and DefaultState are the ways into and out of combat, and
 * both settle the timers and delays left over from before. Nearly all state lies in the shared
 * TalvecAISystem, so a step may clear the target that the next one wants to read. Evasion, death
 * and giving up a target are also told to the other peers.
 */
#include "game/units/TalvecAIBehaviors.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/paths/Agent.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/KillCredit.h"
#include "game/units/MatchForUnits.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/Targets.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitDefence.h"
#include "game/units/UnitMovement.h"
#include "game/units/UnitRunAttacks.h"

void TalvecAIBehaviors::Describe(ClassOf<TalvecAIBehaviors>& it) {
    it.Remote("EvasionStateNetworked", &TalvecAIBehaviors::EvasionStateNetworked, From::Owner);
    it.Remote("GiveUpTargetNetworked", &TalvecAIBehaviors::GiveUpTargetNetworked, From::Owner);
    it.Remote("DeadStateNetwork", &TalvecAIBehaviors::DeadStateNetwork, From::Owner);
}

void TalvecAIBehaviors::OnCreated() {
    TalvecComponent = object.Get<TalvecAISystem>();
}

// ---- States

void TalvecAIBehaviors::ActivateCombatState() {
    TalvecAISystem& unit = *TalvecComponent;
    unit.CombatStateRef = TalvecAISystem::CombatState::Active;
    unit.CurrentMovementState = UnitTuning::MovementState::Run;
    unit.AIAnimator->ResetTrigger("Hit");
    unit.AIAnimator->Set("Idle Active", false);
    unit.AIAnimator->Set("Combat State Active", true);
    // Health no longer comes back by itself once a fight begins.
    isRefilling = false;
    if (unit.ConfidenceRef == UnitTuning::ConfidenceType::Coward && unit.canFleeOrAttack)
        unit.OnFleeEvent.Raise();
}

// Takes up a target. A search that is still waiting is called off, or it would run in the middle
// of the new fight.
void TalvecAIBehaviors::Engage(Ref<SceneObject> target) {
    TalvecAISystem& unit = *TalvecComponent;
    unit.SetTarget(target);
    unit.DeathDelayActive = false;
    if (std::exchange(SearchDelayActive, false))
        CancelDelays(&TalvecAIBehaviors::SearchAgain);
    ObstructionTimer = 0;
    // The first shot is not to go into a rock.
    ObstructionDetectionUpdateTimer = unit.ObstructionDetectionUpdateSeconds;
    // An evading unit keeps its path and its short stopping distance. EvasionReset sets the
    // distance to the attack range afterwards.
    if (!unit.evading) {
        unit.m_NavMeshAgent->ResetPath();
        unit.m_NavMeshAgent->stoppingDistance = unit.attacks->Range();
    }
    ActivateCombatState();
}

// Ends a fight: the starting values come back, pending delays are cancelled, attack and defence
// are let go, and the unit returns to where it belongs. The target is empty after this, so callers
// must not read it any more.
void TalvecAIBehaviors::DefaultState() {
    TalvecAISystem& unit = *TalvecComponent;
    unit.BehaviorRef = unit.StartingBehaviorRef;
    unit.ConfidenceRef = unit.StartingConfidenceRef;
    unit.CurrentMovementState = unit.StartingMovementState;
    unit.MaxChaseDistance = unit.StartingChaseDistance;
    unit.CombatStateRef = TalvecAISystem::CombatState::NotActive;
    unit.CurrentDetectionRef = TalvecAISystem::CurrentDetection::Unaware;
    unit.DeathDelayActive = unit.evade = false;
    if (std::exchange(SearchDelayActive, false))
        CancelDelays(&TalvecAIBehaviors::SearchAgain);
    if (std::exchange(unit.evading, false))
        CancelDelays(&TalvecAIBehaviors::EvasionReset);
    cautiousTimer = 0;

    unit.attacks->Cancel();
    if (unit.defence)
        unit.defence->Release();
    if (unit.runAttacks)
        unit.runAttacks->RunAttackTimer = 0;
    unit.AIAnimator->ResetTrigger("Hit");
    unit.AIAnimator->Set("Combat State Active", false);
    // Every peer comes here by itself, so there is nothing to tell.
    unit.TalvecEventsManagerComponent->ClearTargetNetworked();
    unit.movement->Return();

    // The dead are not healed. Refilling over time is only switched on here and then done frame by
    // frame in Refill.
    if (unit.RefillHealthType == UnitTuning::RefillHealth::Instantly && !unit.IsDead)
        unit.CurrentHealth = unit.StartingHealth;
    isRefilling = unit.RefillHealthType == UnitTuning::RefillHealth::OverTime;
}

void TalvecAIBehaviors::Attack() {
    TalvecComponent->attacks->Attack();
}

// The target has to be named to the others and discarded before DefaultState, which clears it.
void TalvecAIBehaviors::GiveUpTarget(int looks) {
    TalvecAISystem& unit = *TalvecComponent;
    // A copy stands a little elsewhere, and its view of things must not end the fight of the others.
    if (IsMine())
        Call(To::Others, &TalvecAIBehaviors::GiveUpTargetNetworked, ViewIdOf(unit.CurrentTarget), looks);
    unit.TalvecDetectionComponent->Discard(unit.CurrentTarget, looks);
    DefaultState();
}

// Were the copies only to let go, they would find it again at once, and tell the owner.
void TalvecAIBehaviors::GiveUpTargetNetworked(int viewId, int looks) {
    constexpr int MostLooks = 1000;
    TalvecAISystem& unit = *TalvecComponent;
    const Ref<ZelvorActor> target = ZelvorActor::Find(viewId);
    if (!target || unit.IsDead)
        return;
    // The number comes from another peer and is kept within bounds: 0 becomes 1, and 5000 becomes
    // 1000.
    unit.TalvecDetectionComponent->Discard(TargetObjectOf(*target), std::clamp(looks, 1, MostLooks));
    // If this copy is already busy with somebody else, it only discards the target and fights on.
    if (unit.GetCurrentTargetActor() == target)
        DefaultState();
}

void TalvecAIBehaviors::EvasionState(Vector3 position, float seconds) {
    Call(To::All, &TalvecAIBehaviors::EvasionStateNetworked, position, seconds);
}

void TalvecAIBehaviors::EvasionStateNetworked(Vector3 position, float seconds) {
    constexpr float LongestEvasion = 60;
    TalvecAISystem& unit = *TalvecComponent;
    // Written this way round, the last condition also refuses a number of seconds that is not a
    // number, as every comparison with NaN is false.
    if (unit.IsDead || !IsPlausible(position) || !(seconds >= 0))
        return;
    // With nobody to evade, the unit only goes on alert.
    if (!unit.CurrentTarget) {
        EvasionReset();
        ActivateCombatState();
        return;
    }
    unit.evading = true;
    unit.m_NavMeshAgent->stoppingDistance = 2;
    // Keeps the unit's own height and takes only the ground position from the message.
    unit.m_NavMeshAgent->SetDestination({position.x, transform.Position().y, position.z});
    // The timer of an earlier evasion would otherwise cut this one short.
    CancelDelays(&TalvecAIBehaviors::EvasionReset);
    Delay(std::min(seconds, LongestEvasion), &TalvecAIBehaviors::EvasionReset);
}

// Runs when the time is up or when the unit arrives, whichever is first. On arrival the timer is
// still waiting and has to be cancelled.
void TalvecAIBehaviors::EvasionReset() {
    CancelDelays(&TalvecAIBehaviors::EvasionReset);
    TalvecComponent->evade = TalvecComponent->evading = false;
    TalvecComponent->m_NavMeshAgent->stoppingDistance = TalvecComponent->attacks->Range();
}

void TalvecAIBehaviors::DeadState() {
    Call(To::All, &TalvecAIBehaviors::DeadStateNetwork);
}

void TalvecAIBehaviors::DeadStateNetwork() {
    TalvecAISystem& unit = *TalvecComponent;
    // Whoever is dead already is skipped, so a repeated message does not credit the kill again.
    if (unit.IsDead)
        return;
    // Health left over is taken away, while a value below zero stays: 30 becomes 0, and -20
    // remains -20.
    unit.CurrentHealth = std::min(unit.CurrentHealth, 0);
    CreditKill(unit);
    ReportDeath();
    unit.ActorDeath();
}

// ---- Frames

void TalvecAIBehaviors::Behave() {
    using Behavior = UnitTuning::CurrentBehavior;
    TalvecAISystem& unit = *TalvecComponent;
    // Comes before the check of the agent, so that a unit whose agent is off recovers too.
    Refill();
    if (!unit.m_NavMeshAgent->IsOn())
        return;
    if (unit.evading && unit.movement->HasArrived()) {
        EvasionReset();
        unit.ReachedDestinationEvent.Raise();
    }

    // A companion is asked outside combat as well, because it finds its target in its own
    // behavior. All others wait until they are in combat. The coward has to come before the plain
    // cautious case, which would catch it too.
    if (unit.BehaviorRef == Behavior::Companion)
        CompanionBehavior();
    else if (!unit.IsInCombat())
        return;
    else if (unit.BehaviorRef == Behavior::Aggressive)
        AggressiveBehavior();
    else if (unit.BehaviorRef == Behavior::Cautious &&
             unit.ConfidenceRef == UnitTuning::ConfidenceType::Coward)
        CowardBehavior();
    else if (unit.BehaviorRef == Behavior::Cautious)
        CautiousBehavior();
}

void TalvecAIBehaviors::AggressiveBehavior() {
    TalvecAISystem& unit = *TalvecComponent;
    // evade is the wish and evading the state that follows from it. Only the owner turns one into
    // the other and tells everybody; the unit gets five seconds to reach where its agent is
    // already heading.
    if (IsMine() && unit.evade && !unit.evading && !unit.isMindControlled)
        EvasionState(unit.m_NavMeshAgent->Destination(), 5);
    Fight();
}

void TalvecAIBehaviors::CompanionBehavior() {
    TalvecAISystem& unit = *TalvecComponent;
    if (!unit.CurrentTarget)
        unit.TalvecDetectionComponent->TakeCompanionTarget();
    if (unit.IsInCombat())
        Fight();
}

void TalvecAIBehaviors::CautiousBehavior() {
    constexpr float WarningAfter = 2;
    TalvecAISystem& unit = *TalvecComponent;
    // Whether the target is lost must be asked first, since the distance can only be measured to
    // one that exists.
    if (IsTargetLost() ||
        Distance(unit.CurrentTarget->transform.Position(), transform.Position()) > unit.DetectionRadius) {
        DefaultState();
        return;
    }
    unit.RotateAIStationary();
    // True in the one frame that crosses two seconds, for example from 1.99 to 2.01, so the
    // warning is given once.
    if (cautiousTimer < WarningAfter && cautiousTimer + FrameTime() >= WarningAfter)
        unit.AIAnimator->Trigger("Warning");
    cautiousTimer += FrameTime();
    if (cautiousTimer >= unit.CautiousSeconds)
        unit.TalvecEventsManagerComponent->ChangeBehavior(UnitTuning::CurrentBehavior::Aggressive);
}

void TalvecAIBehaviors::CowardBehavior() {
    TalvecAISystem& unit = *TalvecComponent;
    if (!unit.canFleeOrAttack)
        return;
    if (IsTargetLost()) {
        LoseTarget();
        return;
    }
    const Vector3 here = transform.Position(), danger = unit.CurrentTarget->transform.Position();
    if (Distance(here, danger) > unit.MaxChaseDistance) {
        // The unit settles where its flight has led it, 8 ahead. This has to be set before
        // DefaultState sends it back.
        if (unit.WanderTypeRef == UnitTuning::WanderType::Dynamic)
            unit.StartingDestination = here + transform.Forward() * 8;
        DefaultState();
        return;
    }
    unit.m_NavMeshAgent->stoppingDistance = unit.StoppingDistance;
    // A new goal is chosen only when the last one is reached. With the danger at x = 0 and the
    // unit at x = 5, it runs to x = 35, give or take a random shift.
    if (IsMine() && unit.movement->HasArrived())
        unit.movement->SendToGround(here + (here - danger).Flat().Normalized() * 30 +
                                    dice->InSphere().Flat() * 10);
}

// The order matters: evasion goes before everything else, then a lost target is dropped, and only
// then is the target's position read. A defence can take over the frame, but not in the middle of
// an attack.
void TalvecAIBehaviors::Fight() {
    TalvecAISystem& unit = *TalvecComponent;
    if (unit.evading)
        return;
    if (IsTargetLost()) {
        LoseTarget();
        return;
    }
    if (unit.defence && !unit.Attacking && unit.defence->Defends())
        return;
    if (unit.WeaponTypeRef == UnitTuning::WeaponType::Ranged) {
        ObstructionDetectionUpdateTimer += FrameTime();
        if (ObstructionDetectionUpdateTimer >= unit.ObstructionDetectionUpdateSeconds) {
            ObstructionDetectionUpdateTimer = 0;
            unit.TalvecDetectionComponent->CheckForObstructions();
        }
    }
    // The target is asked for again before it is read, and a unit in the middle of an attack does
    // not move on.
    if (!unit.CurrentTarget || unit.Attacking)
        return;
    if (Distance(unit.CurrentTarget->transform.Position(), transform.Position()) > unit.MaxChaseDistance)
        DefaultState();
    else
        Chase();
}

// Moving can end in giving up the target, so it is checked again before the attack and once more
// before the run attack.
void TalvecAIBehaviors::Chase() {
    TalvecAISystem& unit = *TalvecComponent;
    if (unit.WeaponTypeRef == UnitTuning::WeaponType::Melee)
        CloseIn();
    else if (BearObstruction())
        KeepRange();
    if (unit.CurrentTarget)
        unit.attacks->AttackWhenReady();
    if (unit.CurrentTarget && unit.runAttacks && unit.WeaponTypeRef == UnitTuning::WeaponType::Melee)
        unit.runAttacks->Pursue(unit);
}

void TalvecAIBehaviors::CloseIn() {
    TalvecAISystem& unit = *TalvecComponent;
    Agent& agent = *unit.m_NavMeshAgent;
    const Vector3 here = transform.Position();
    const Outline& outline = unit.TargetOutline();
    const Vector3 edge = outline.NearestTo(here);
    if (unit.movement->MakesDetour(edge))
        return;
    unit.movement->HeadFor(outline.PlaceBeside(here));

    // The way ends short of a wall.
    const float beyondEdge = (agent.Destination() - here).Flat().Length() - (edge - here).Flat().Length();
    agent.stoppingDistance =
        std::max(unit.attacks->StrikingGap() + std::min(beyondEdge, agent.radius + 1), 0.0f);

    // A partial path ends before its goal. A unit with nothing but blows gives up then, unless the
    // target is a wall or within reach from here after all.
    if (agent.Status() == PathStatus::Partial && unit.IsMeleeOnly() &&
        !IsWall(*unit.GetCurrentTargetActor()) && !unit.attacks->IsInReach())
        GiveUpTarget(TalvecAIDetection::LooksAtUnreachable);
}

// Making way and giving room to others come before the unit's own position in the fight.
void TalvecAIBehaviors::KeepRange() {
    TalvecAISystem& unit = *TalvecComponent;
    if (unit.movement->MakesWay() || unit.movement->GivesRoom())
        return;
    Agent& agent = *unit.m_NavMeshAgent;
    const Vector3 here = transform.Position();
    const bool holds = unit.TargetObstructed && !unit.hasOrderedTarget &&
                       unit.TargetObstructedActionRef == UnitTuning::TargetObstructedAction::StayStationary;
    const bool isNear = unit.attacks->Gap() <= agent.stoppingDistance;
    // Stands still if it is near enough with a free view, or if it is told to wait behind an
    // obstruction. Otherwise it walks on, even when near, until it can see the target. An ordered
    // target is always approached while obstructed.
    if (holds || (isNear && !unit.TargetObstructed))
        agent.ResetPath();
    else
        unit.movement->HeadFor(unit.TargetOutline().PlaceBeside(here));
}

// Tells whether the unit keeps its target. The time counts only while the view is blocked without
// a break and starts from 0 as soon as it is free.
bool TalvecAIBehaviors::BearObstruction() {
    using Action = UnitTuning::TargetObstructedAction;
    TalvecAISystem& unit = *TalvecComponent;
    ObstructionTimer = unit.TargetObstructed ? ObstructionTimer + FrameTime() : 0;
    if (ObstructionTimer < unit.ObstructionSeconds)
        return true;
    ObstructionTimer = 0;

    float& stoppingDistance = unit.m_NavMeshAgent->stoppingDistance;
    if (unit.hasOrderedTarget ||
        (unit.TargetObstructedActionRef == Action::MoveCloserAfterSetSeconds && stoppingDistance > 10)) {
        // Goes 5 closer each time. Without an order, 18 becomes 13 and then 8 if the unit's own
        // minimum allows it; as that is no longer above 10, the next time the target is given up.
        // With an order it goes on down to the minimum.
        stoppingDistance = std::max(stoppingDistance - 5, unit.StoppingDistance);
        return true;
    }
    if (unit.TargetObstructedActionRef == Action::StayStationary)
        return true;
    GiveUpTarget(TalvecAIDetection::LooksAtObstructed);
    return false;
}

// Lost is whoever is gone or dead, a vehicle that is deserted or too high, a player who is
// invisible or has got into a vehicle, and any other target that is now on the unit's own team.
bool TalvecAIBehaviors::IsTargetLost() {
    TalvecAISystem& unit = *TalvecComponent;
    const Ref<ZelvorActor> actor = unit.GetCurrentTargetActor();
    if (!actor || actor->IsDead || actor->CurrentHealth <= 0)
        return true;
    if (actor->actorType == ZelvorActor::ActorType::Vehicle &&
        (IsDeserted(*actor) || !IsLowEnoughFor(unit, *actor)))
        return true;
    return unit.TargetTypeRef == TalvecAISystem::TargetType::Player ? actor->isInvisible || actor->isInVehicle
                                                                    : actor->teamId == unit.teamId;
}

void TalvecAIBehaviors::LoseTarget() {
    constexpr float SecondsOverCorpse = 0.75f;
    TalvecAISystem& unit = *TalvecComponent;
    // Fight comes here in each frame without a target. While a delay runs, the search must not
    // start early.
    if (unit.DeathDelayActive || SearchDelayActive)
        return;
    // Has to be noted before SetTarget empties the target below.
    const bool lingers = unit.TargetTalvec && unit.BehaviorRef == UnitTuning::CurrentBehavior::Aggressive;
    unit.AIAnimator->ResetTrigger("Attack");
    // A burst ends with its target, but a blow has to be carried through.
    if (unit.customWeapon)
        unit.attacks->End();
    unit.SetTarget(nullptr);
    if (!unit.evading)
        unit.m_NavMeshAgent->ResetPath();
    SearchDelayActive = lingers;
    if (lingers)
        Delay(SecondsOverCorpse, &TalvecAIBehaviors::SearchAgain);
    else
        SearchAgain();
}

void TalvecAIBehaviors::SearchAgain() {
    SearchDelayActive = false;
    // Within the delay the unit may have died or found somebody else.
    if (!TalvecComponent->IsDead && !TalvecComponent->CurrentTarget)
        TalvecComponent->TalvecDetectionComponent->SearchForTarget();
}

void TalvecAIBehaviors::Refill() {
    if (!isRefilling)
        return;
    TalvecAISystem& unit = *TalvecComponent;
    // Health is counted in whole points, so the fraction is carried over. At 5 points a second and
    // frames of 0.02 seconds, 0.1 is added each time and about every tenth frame yields a point.
    refilled += static_cast<float>(unit.HealthRefilledPerSecond) * FrameTime();
    const int points = static_cast<int>(refilled);
    refilled -= static_cast<float>(points);
    unit.CurrentHealth = std::min(unit.CurrentHealth + points, unit.StartingHealth);
    isRefilling = unit.CurrentHealth < unit.StartingHealth;
}
