/*
 * Finds enemies around a unit and settles which of them it fights. On a timer, living actors are
 * filtered into candidates, narrowed by what the unit notices, and weighed by distance and value;
 * the winner is engaged here and its id sent to the other peers. Targets that can't be reached go
 * on a discard list, which the filter reads and the timed look counts down. Companions and passive
 * units only store what they noticed, and a companion's find is taken up by a separate call.
 */
#include "game/units/TalvecAIDetection.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "game/actors/LivingActors.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/MatchForUnits.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAIEventsManager.h"
#include "game/units/Targets.h"
#include "game/units/UnitMovement.h"

void TalvecAIDetection::Describe(ClassOf<TalvecAIDetection>& it) {
    // Any peer may send this, so the handler itself decides what it accepts.
    it.Remote("SetDetectedTarget", &TalvecAIDetection::SetDetectedTarget, From::Anyone);
}

void TalvecAIDetection::OnCreated() {
    TalvecComponent = object.Get<TalvecAISystem>();
    blockingLayers = LayersNamed(TalvecComponent->ObstructionDetectionLayerMask, true);
    // Those who were created together look around at different moments.
    DetectionTimer = dice->Float(0, TalvecComponent->DetectionFrequency);
}

// ---- Looking around

void TalvecAIDetection::LookAroundInTime() {
    DetectionTimer += FrameTime();
    if (DetectionTimer < TalvecComponent->DetectionFrequency)
        return;
    DetectionTimer = 0;
    if (!TalvecComponent->TargetDetectionActive)
        return;
    // This comes before the check for a current target, so discarded targets are counted down
    // during a fight too. While detection is switched off the count stands still.
    ForgetDiscarded();
    if (TalvecComponent->CurrentTarget)
        return;
    LookAround(livingActors->All());
    if (!TalvecComponent->CurrentTarget)
        HeadForBase();
}

void TalvecAIDetection::LookAround(const Actors& living) {
    using Behavior = UnitTuning::CurrentBehavior;
    using Method = UnitTuning::PickTargetMethod;
    TalvecAISystem& unit = *TalvecComponent;
    if (unit.BehaviorRef == Behavior::Pet)
        return;
    // The unit turns alert as soon as a candidate is in range, even if it then notices none of
    // them.
    std::vector<Candidate> candidates = Candidates(living);
    if (!candidates.empty())
        unit.CurrentDetectionRef = TalvecAISystem::CurrentDetection::Alert;
    // One that it notices draws its eyes to all others, unless it goes by sight alone.
    if (unit.DetectionTypeRef == UnitTuning::DetectionType::LineOfSight)
        std::erase_if(candidates, [&](const Candidate& one) { return !Notices(one); });
    const auto first = std::ranges::find_if(candidates, [&](const Candidate& one) { return Notices(one); });
    if (first == candidates.end())
        return;

    // A passive unit keeps the first one noticed without weighing it, and nothing is engaged.
    if (unit.BehaviorRef == Behavior::Passive) {
        PassiveTargetRef = first->actor;
    } else if (unit.BehaviorRef == Behavior::Companion) {
        CompanionTargetRef = Choose(candidates);
    } else if (unit.PickTargetMethodRef == Method::FirstDetected) {
        TakeAndTell(*first->actor);
    } else {
        // Choose reads this flag and clears it, so it has to be set right before the call.
        SearchForRandomTarget = unit.PickTargetMethodRef == Method::Random;
        if (const Ref<ZelvorActor> chosen = Choose(candidates))
            TakeAndTell(*chosen);
    }
}

std::vector<TalvecAIDetection::Candidate> TalvecAIDetection::Candidates(const Actors& living) const {
    const TalvecAISystem& unit = *TalvecComponent;
    const Vector3 here = transform.Position();
    const float radius = static_cast<float>(unit.DetectionRadius);
    // A companion's leader is left out below, even if it would count as an enemy.
    const Ref<ZelvorActor> leader =
        unit.BehaviorRef == UnitTuning::CurrentBehavior::Companion && unit.CurrentFollowTarget
            ? unit.CurrentFollowTarget->GetAbove<ZelvorActor>()
            : nullptr;
    std::vector<Candidate> found;
    for (const Ref<ZelvorActor>& actor : living) {
        if (!actor || !IsEnemyOf(unit, *actor))
            continue;
        const Ref<SceneObject> target = TargetObjectOf(*actor);
        const Vector3 place = target->transform.Position();
        // Distances are compared squared, and a target exactly on the radius still counts. Values
        // below 0 drop out here, while 0 stays in, so walls remain candidates.
        if ((place - here).LengthSquared() <= radius * radius && actor != leader && !IsDiscarded(target) &&
            IsLowEnoughFor(unit, *actor) && CalculateTargetValue(*actor) >= 0)
            found.push_back({actor, target, place});
    }
    return found;
}

// Tests view angle, faction and free line of fire in turn; which of them apply depends on the
// detection type and on whether the candidate is a player.
bool TalvecAIDetection::Notices(const Candidate& candidate) {
    const TalvecAISystem& unit = *TalvecComponent;
    const bool bySight = unit.DetectionTypeRef == UnitTuning::DetectionType::LineOfSight;
    const Vector3 way = candidate.place - unit.HeadTransform->transform.Position();
    // The angle is measured on the flat, so height doesn't matter, and half of it lies on either
    // side: a view of 90 reaches 45 to the left and 45 to the right. Within
    // triggerMinDetectionRadius the direction is ignored, so a target close behind the unit can
    // still be noticed.
    if ((bySight || unit.triggerLineOfSight) && way.Length() > unit.triggerMinDetectionRadius &&
        Angle(transform.Forward().Flat(), way.Flat()) > static_cast<float>(unit.fieldOfViewAngle) / 2)
        return false;

    // AIFactionsList and FactionRelations are parallel lists, matched by index. A faction that is
    // not listed, or has no relation at its index, is not noticed by sight.
    if (const Ref<TalvecAISystem> other = candidate.actor->talvecRef; other && bySight) {
        const auto faction = std::ranges::find(unit.AIFactionsList, other->CurrentFaction);
        const auto index = static_cast<std::size_t>(faction - unit.AIFactionsList.begin());
        if (faction == unit.AIFactionsList.end() || index >= unit.FactionRelations.size() ||
            unit.FactionRelations[index] != static_cast<int>(UnitTuning::RelationType::Enemy))
            return false;
    }
    // Only units that go by sight need a free line to other actors; players must be unobstructed
    // for every detection type.
    if (candidate.actor->actorType != ZelvorActor::ActorType::Player)
        return !bySight || !ObstructionBefore(*candidate.actor);
    // Where players fight each other, a guard that let them pass would guard nothing.
    const bool heedsPlayers = unit.BehaviorRef != UnitTuning::CurrentBehavior::Companion ||
                              AppSettings::instance->IsPlayingInVersusMode();
    return heedsPlayers && !ObstructionBefore(*candidate.actor);
}

void TalvecAIDetection::HeadForBase() {
    TalvecAISystem& unit = *TalvecComponent;
    if (!unit.goToTheBase || !unit.movement->HasBase())
        return;
    // In combat the fight has to be left first, so the way to the base goes through DefaultState;
    // otherwise the movement is told directly.
    if (unit.IsInCombat())
        unit.TalvecBehaviorsComponent->DefaultState();
    else
        unit.movement->Return();
}

// ---- Choosing

void TalvecAIDetection::SearchForTarget() {
    // Unlike the timed look, this skips Notices, so enemies behind the unit or out of its sight
    // can be taken as well.
    TalvecAISystem& unit = *TalvecComponent;
    if (const Ref<ZelvorActor> chosen = Choose(Candidates(livingActors->All()))) {
        TakeAndTell(*chosen);
        return;
    }
    // With the delay already running, a further fruitless search changes nothing; otherwise each
    // one would set the timer back and the delay might never end.
    if (unit.CurrentTarget || unit.DeathDelayActive)
        return;
    unit.m_NavMeshAgent->ResetPath();
    AskWavesForGoal(unit);
    // The added 1 lets DeathDelayMax itself be drawn: with 2 and 4 the delay is 2, 3 or 4.
    unit.DeathDelay = static_cast<float>(dice->Int(unit.DeathDelayMin, unit.DeathDelayMax + 1));
    unit.DeathDelayTimer = 0;
    unit.DeathDelayActive = true;
}

Ref<ZelvorActor> TalvecAIDetection::Choose(const std::vector<Candidate>& candidates) {
    const TalvecAISystem& unit = *TalvecComponent;
    // The exchange clears the flag even when there are no candidates, so it holds for one search
    // only. A random pick skips the checks of value and reach below.
    if (std::exchange(SearchForRandomTarget, false) && !candidates.empty())
        return dice->Pick(candidates).actor;

    // A guard measures from the one it follows, so it prefers enemies near its leader to those
    // near itself.
    const bool isGuard =
        unit.BehaviorRef == UnitTuning::CurrentBehavior::Companion && unit.CurrentFollowTarget;
    const Vector3 from = (isGuard ? unit.CurrentFollowTarget->transform : transform).Position();
    Ref<ZelvorActor> best;
    float bestDistance = INFINITY, bestValue = 0;
    for (const Candidate& one : candidates) {
        const float distance = (one.place - from).LengthSquared();
        const float value = CalculateTargetValue(*one.actor);
        // A candidate replaces the best so far only if it is nearer and worth at least as much.
        // After one at squared distance 100 with value 1, one at 25 with value 0 is passed over,
        // and so is one at 400 with value 5.
        if (distance >= bestDistance || value < bestValue)
            continue;
        // The search for a way comes after the cheap comparison, so it is spared for candidates
        // that couldn't win anyway. One without a way is kept out of the coming looks as well.
        if (!CanReachTarget(one.target, false)) {
            Discard(one.target, LooksAtUnreachable);
            continue;
        }
        // Targets worth 0 may be dropped by chance, but not the current one, so a unit doesn't
        // turn from the wall it is already attacking by this draw.
        if (value == 0 && one.target != unit.CurrentTarget && DiscardTarget(one.target))
            continue;
        best = one.actor;
        bestDistance = distance;
        bestValue = value;
    }
    return best;
}

// An entry in targetValues overrides everything else. Without one, structures of no team give -1
// and are filtered out by Candidates, walls give 0, and all the rest give 1.
float TalvecAIDetection::CalculateTargetValue(const ZelvorActor& target) const {
    const ZelvorActor::TargetValuesDictionary& values = TalvecComponent->targetValues;
    if (const auto known = values.find(target.actorNameId); known != values.end())
        return known->second;
    if (target.actorType != ZelvorActor::ActorType::Structure)
        return 1;
    if (target.teamId < 0)
        return -1;
    return IsWall(target) ? 0 : 1;
}

void TalvecAIDetection::TakeCompanionTarget() {
    // The stored enemy is cleared even if it is refused below, so it has to be noticed again
    // before it can be attacked.
    const Ref<ZelvorActor> enemy = std::exchange(CompanionTargetRef, nullptr);
    if (!enemy || enemy->IsDead)
        return;
    if (const Ref<TalvecAISystem> other = enemy->talvecRef) {
        const bool isHarmless = other->BehaviorRef == UnitTuning::CurrentBehavior::Passive ||
                                other->BehaviorRef == UnitTuning::CurrentBehavior::Pet;
        const bool isDefensive = TalvecComponent->CombatTypeRef == UnitTuning::CombatType::Defensive;
        // Passive units and pets are spared until they fight, and a defensive companion spares
        // every unit that isn't fighting. Enemies without a talvecRef, which skip this block, are
        // attacked in any case.
        if ((isHarmless || isDefensive) && !other->IsInCombat())
            return;
    }
    TakeAndTell(*enemy);
}

void TalvecAIDetection::TakeAndTell(ZelvorActor& enemy) {
    // The target is set here first; the others get only its id and look the actor up themselves.
    SetDetectedTargetAttacker(enemy);
    if (TalvecComponent->photonView && TalvecComponent->photonView->IsShared())
        Call(To::Others, &TalvecAIDetection::SetDetectedTarget, enemy.id);
}

void TalvecAIDetection::SetDetectedTarget(int id) {
    const TalvecAISystem& unit = *TalvecComponent;
    // What was found before an order had reached the finder must not undo that order.
    if (unit.IsDead || unit.doesNotAttack || (unit.hasOrderedTarget && unit.TargetAge() < 1))
        return;
    // The owner's word is taken without a range check; for any other caller the enemy must pass
    // MayHaveFound. An id that finds no living actor is ignored.
    if (const Ref<ZelvorActor> enemy = ZelvorActor::Find(id);
        enemy && !enemy->IsDead && (network->Caller().isOwner || MayHaveFound(*enemy)))
        SetDetectedTargetAttacker(*enemy);
}

bool TalvecAIDetection::MayHaveFound(ZelvorActor& enemy) const {
    constexpr float Leeway = 10;
    const TalvecAISystem& unit = *TalvecComponent;
    // The widest of the three radii counts, since the current one changes during play. With 20, 20
    // and 40 a target is accepted at less than 50.
    const int radius =
        std::max({unit.DetectionRadius, unit.StartingDetectionRadius, unit.ExpandedDetectionRadius});
    return IsEnemyOf(unit, enemy) && Distance(TargetObjectOf(enemy)->transform.Position(),
                                              transform.Position()) < static_cast<float>(radius) + Leeway;
}

void TalvecAIDetection::SetDetectedTargetAttacker(ZelvorActor& attacker) {
    TalvecAISystem& unit = *TalvecComponent;
    const Ref<SceneObject> target = TargetObjectOf(attacker);
    // Hearing of the same target again must not restart a fight that is under way.
    if (target == unit.CurrentTarget && unit.IsInCombat())
        return;
    unit.TalvecBehaviorsComponent->Engage(target);
    // Radius and view angle go back to their starting values with each newly engaged target.
    unit.DetectionRadius = unit.StartingDetectionRadius;
    unit.fieldOfViewAngle = unit.fieldOfViewAngleRef;
    // One that was found far away, after a hit from there, must not be given up in the next frame.
    const bool isFar =
        Distance(target->transform.Position(), transform.Position()) > unit.StartingChaseDistance;
    unit.MaxChaseDistance = isFar ? unit.ExpandedChaseDistance : unit.StartingChaseDistance;
}

// ---- Targets that are left alone

void TalvecAIDetection::Discard(Ref<SceneObject> target, int looks) {
    // A target already on the list keeps its remaining count; a second call doesn't prolong it.
    if (target && !IsDiscarded(target))
        tempDiscardedTargets.push_back({target, looks});
}

bool TalvecAIDetection::IsDiscarded(Ref<SceneObject> target) const {
    return std::ranges::any_of(tempDiscardedTargets,
                               [&](const Discarded& one) { return one.target == target; });
}

bool TalvecAIDetection::DiscardTarget(Ref<SceneObject> target) {
    if (dice->Float() <= 0.75f)
        return false;
    Discard(target, LooksAtUnreachable);
    return true;
}

// Entries are marked with 0 in the loop and erased together afterwards, so the list isn't changed
// while it is walked. The line of fire is tested only once the count has run out: after 10 looks a
// target that is still obstructed gets 5 more, and a free one is forgotten. Targets that are gone,
// and walls that hold the unit up, are forgotten at once.
void TalvecAIDetection::ForgetDiscarded() {
    for (Discarded& one : tempDiscardedTargets) {
        const Ref<ZelvorActor> actor = one.target ? one.target->GetAbove<ZelvorActor>() : nullptr;
        if (!actor || HoldsItUp(*actor))
            one.looksLeft = 0;
        else if (--one.looksLeft <= 0 && ObstructionBefore(*actor))
            one.looksLeft = LooksAtObstructed;
    }
    std::erase_if(tempDiscardedTargets, [](const Discarded& one) { return one.looksLeft <= 0; });
}

bool TalvecAIDetection::HoldsItUp(ZelvorActor& actor) const {
    constexpr float Nearby = 6;
    const TalvecAISystem& unit = *TalvecComponent;
    return unit.IsMeleeOnly() && !unit.movement->IsMoving() && IsWall(actor) &&
           Distance(actor.transform.Position(), transform.Position()) <= Nearby;
}

// ---- Ways

bool TalvecAIDetection::CanReachTarget(Ref<SceneObject> target, bool ignoreWeaponType) {
    // Off the ground nothing counts as reachable, not even for those who shoot.
    if (!target || !TalvecComponent->m_NavMeshAgent->IsOnGround())
        return false;
    if (!TalvecComponent->IsMeleeOnly() && !ignoreWeaponType)
        return true;
    // The way is sought to a place beside the target's outline on the unit's side, as the middle
    // of a structure is no place to stand.
    return CanReachDestination(Outline(*target).PlaceBeside(transform.Position()));
}

bool TalvecAIDetection::CanReachDestination(Vector3 destination) {
    Agent& agent = *TalvecComponent->m_NavMeshAgent;
    return agent.IsOnGround() && Paths::instance->CanReach(agent.Position(), destination, agent.kind);
}
