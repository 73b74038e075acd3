/*
 * Checks whether a unit's shot would get through and adjusts the fight to the answer. The check
 * covers a straight ray or, for units that lob, a stepped arc first. A blocked unit gives the
 * target up, moves its stopping distance inward or stays as it is, depending on the target, its
 * orders and what is in the way.
 */
#include <algorithm>

#include "engine/paths/Agent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/orders/ControllableAbility.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAIDetection.h"
#include "game/units/Targets.h"
#include "game/units/UnitAttacks.h"
#include "game/units/shells/Lob.h"

namespace {

bool LobsItsShots(const TalvecAISystem& unit) {
    if (unit.AIName == "ScorpionBoss")
        return true;
    const bool isTank = unit.actorNameId == ZelvorActor::ActorNameId::Tank;
    // A tank lobs only while its ability is switched on, so the answer can change during a fight.
    const Ref<ControllableAbility> siege = isTank ? unit.object.Get<ControllableAbility>() : nullptr;
    return siege && siege->AbilityOn;
}

bool IsWorthWalkingAround(ZelvorActor& target) {
    // Anything but a structure is worth it, and so is a command center. Other structures are given
    // up only if the settings exist and say so.
    const Ref<ZelvorStructure> structure = Cast<ZelvorStructure>(target);
    return !structure || structure->structureType == ZelvorStructure::StructureType::CommandCenter ||
           !AppSettings::instance || !AppSettings::instance->DiscardStructuresWhenObstructed;
}

}  // namespace

void TalvecAIDetection::CheckForObstructions() {
    // From so near it shoots at whatever is in between.
    constexpr float PointBlank = 5;
    TalvecAISystem& unit = *TalvecComponent;
    Agent& agent = *unit.m_NavMeshAgent;
    const Ref<ZelvorActor> target = unit.GetCurrentTargetActor();
    if (!target)
        return;
    const bool isWorthALook = unit.attacks->IsInReach() && unit.attacks->Gap() > PointBlank;
    // For a lobbed shot both the arc and the straight ray must be blocked. The arc only decides
    // whether to look further; the obstruction that is kept comes from the ray.
    CurrentObstruction = isWorthALook && (!LobsItsShots(unit) || ObstructionOfArc(*target))
                             ? ObstructionBefore(*target)
                             : nullptr;
    unit.TargetObstructed = bool(CurrentObstruction);
    if (!unit.TargetObstructed) {
        // A free way restores the full range, which undoes any closing in from earlier checks.
        agent.stoppingDistance = unit.attacks->Range();
        return;
    }

    if (!unit.hasOrderedTarget && !IsWorthWalkingAround(*target)) {
        unit.TalvecBehaviorsComponent->GiveUpTarget(LooksAtObstructed);
        return;
    }
    const Ref<ZelvorActor> inTheWay = CurrentObstruction->GetAbove<ZelvorActor>();
    // Units and players may move off by themselves, so the unit doesn't close in on their account.
    // Scenery has no actor and never counts as such.
    const bool mayStepAside =
        inTheWay && (inTheWay->talvecRef || inTheWay->actorType == ZelvorActor::ActorType::Player);
    // Each blocked check takes 5 off, down to StoppingDistance: from 20 with a minimum of 3 it
    // goes 15, 10, 5, 3. With only a partial path it drops to the minimum at once.
    if (unit.TargetObstructedActionRef == UnitTuning::TargetObstructedAction::MoveCloserImmediately &&
        !unit.Attacking && !mayStepAside)
        agent.stoppingDistance = agent.Status() == PathStatus::Partial
                                     ? unit.StoppingDistance
                                     : std::max(agent.stoppingDistance - 5, unit.StoppingDistance);
}

Ref<SceneObject> TalvecAIDetection::ObstructionBefore(ZelvorActor& target) {
    const Vector3 from = TalvecComponent->RangedAttackTransform->transform.Position();
    const Vector3 way = AimPointOf(target) - from;
    const std::optional<Hit> hit =
        physics->Ray(from, way.Normalized(), way.Length(), blockingLayers, Triggers::Skip);
    if (!hit)
        return nullptr;
    // A shot that meets another enemy on the way is not wasted.
    const Ref<ZelvorActor> met = hit->collider->object.GetAbove<ZelvorActor>();
    // The target itself, the unit's own body and any other enemy leave the way free.
    const bool isFree =
        met && (met.Get() == &target || met == TalvecComponent || IsEnemyOf(*TalvecComponent, *met));
    return isFree ? nullptr : hit->object;
}

Ref<SceneObject> TalvecAIDetection::ObstructionOfArc(ZelvorActor& target) {
    constexpr float StepSeconds = 0.1f, NearEnough = 2;
    constexpr int MostSteps = 500;
    const Vector3 goal = AimPointOf(target);
    Vector3 at = TalvecComponent->RangedAttackTransform->transform.Position();
    std::optional<Vector3> velocity = LobVelocity(at, goal);
    // With no arc that gets there, the straight line has to answer.
    if (!velocity)
        return ObstructionBefore(target);

    // The flight is followed until the shot is falling and no longer above the goal, for 500 steps
    // or 50 seconds at most.
    for (int steps = 0; steps < MostSteps && (velocity->y > 0 || at.y > goal.y); ++steps) {
        const Vector3 fall = Vector3::Up * (-LobGravity * StepSeconds);
        // Half the fall gives the mean velocity of the step. With a gravity of 10, a shot rising
        // at 10 climbs 0.95 in the first step.
        const Vector3 step = (*velocity + fall / 2) * StepSeconds;
        // Each ray reaches a tenth beyond its step, so neighbouring rays overlap.
        const std::optional<Hit> hit =
            physics->Ray(at, step.Normalized(), step.Length() * 1.1f, blockingLayers, Triggers::Skip);
        if (hit && hit->object.Get() != &object) {
            // The first thing met, other than the unit itself, settles it: the target, a point
            // within 2 of the goal, or a gate lets the shot count as free.
            const bool isGood = hit->collider->object.GetAbove<ZelvorActor>().Get() == &target ||
                                Distance(hit->point, goal) <= NearEnough || hit->object->Tag() == "Gate";
            return isGood ? nullptr : hit->object;
        }
        at += step;
        *velocity += fall;
    }
    return nullptr;
}
