/*
 * Carries out the game's orders to a unit by writing into its `TalvecAISystem`, its agent and its
 * animator, where the unit's own frame picks them up. `OnCreated` finds that system, and the other
 * orders use it unchecked, so none may come earlier. Both ways of naming a destination end in
 * `HeadFor`. Guarding is a form of following: the place becomes an empty object that
 * `SetFollowerTarget` takes like any other.
 */
#include "game/units/TalvecAIEventsManager.h"

#include "engine/animation/Animator.h"
#include "engine/log/Log.h"
#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAIDetection.h"

void TalvecAIEventsManager::Describe(ClassOf<TalvecAIEventsManager>& it) {
    it.Method("SetDestination", &TalvecAIEventsManager::SetDestination);
    it.Remote("ClearTargetNetworked", &TalvecAIEventsManager::ClearTargetNetworked, From::Owner);
}

void TalvecAIEventsManager::OnCreated() {
    TalvecComponent = object.Get<TalvecAISystem>();
}

// The guard post is a scene object of its own and isn't created under the unit, so it has to be
// removed here or it would stay behind.
void TalvecAIEventsManager::OnDestroyed() {
    if (guardPost)
        guardPost->Destroy();
}

void TalvecAIEventsManager::ChangeBehavior(TalvecAISystem::CurrentBehavior behavior) {
    // The starting value is written too, because that is what the unit goes back to after a fight;
    // the current one alone would be lost then.
    TalvecComponent->BehaviorRef = TalvecComponent->StartingBehaviorRef = behavior;
}

void TalvecAIEventsManager::ChangeConfidence(TalvecAISystem::ConfidenceType confidence) {
    TalvecComponent->ConfidenceRef = TalvecComponent->StartingConfidenceRef = confidence;
}

void TalvecAIEventsManager::ChangeWanderType(TalvecAISystem::WanderType type) {
    TalvecComponent->WanderTypeRef = type;
}

void TalvecAIEventsManager::SetCombatTarget(Ref<SceneObject> target) {
    constexpr int AnyDistance = 2000;
    TalvecAISystem& unit = *TalvecComponent;
    if (unit.ConfidenceRef == TalvecAISystem::ConfidenceType::Coward)
        return;
    if (!target) {
        LogWarning(
            "The SetCombatTarget paramter is null. Ensure that the target exists before calling this "
            "function.");
        return;
    }
    unit.TalvecBehaviorsComponent->Engage(target);
    // `TalvecAISystem::SetTarget` lowers this flag whenever the target changes, so it can only be
    // raised once the target has been taken.
    unit.hasOrderedTarget = true;
    // `StartingChaseDistance` stays as it was, so the unit's usual reach isn't lost.
    unit.MaxChaseDistance = AnyDistance;
}

void TalvecAIEventsManager::ClearTarget(bool clearFollower) {
    if (clearFollower)
        TalvecComponent->CurrentFollowTarget = nullptr;
    Call(To::All, &TalvecAIEventsManager::ClearTargetNetworked);
}

void TalvecAIEventsManager::ClearTargetNetworked() {
    TalvecComponent->SetTarget(nullptr);
    TalvecComponent->TalvecDetectionComponent->CompanionTargetRef = nullptr;
}

// The destination must exist. Its position is read once, so the unit doesn't follow if the object
// moves on.
void TalvecAIEventsManager::SetDestination(Ref<SceneObject> destination) {
    HeadFor(destination->transform.Position());
}

void TalvecAIEventsManager::SetDestinationPosition(Vector3 position) {
    HeadFor(position);
    // Height is left out, so the unit doesn't tilt. A place within 0.1 gives no useful direction:
    // sent 0.05 aside, the unit keeps its heading.
    const Vector3 way = (position - transform.Position()).Flat();
    if (way.Length() > 0.1f && TalvecComponent->rotationEnabled && !TalvecComponent->IsDead)
        TalvecComponent->m_NavMeshAgent->Face(way);
}

void TalvecAIEventsManager::HeadFor(Vector3 position) {
    TalvecAISystem& unit = *TalvecComponent;
    unit.AIReachedDestination = false;
    unit.SingleDestination = unit.StartingDestination = position;
    unit.m_NavMeshAgent->ResetPath();
    unit.m_NavMeshAgent->SetDestination(position);
    unit.AIAnimator->Set("Idle Active", false);
}

void TalvecAIEventsManager::SetFollowerTarget(Ref<SceneObject> target) {
    TalvecComponent->CurrentFollowTarget = target;
    TalvecComponent->CurrentMovementState = TalvecAISystem::MovementState::Run;
    TalvecComponent->UseAIAvoidance = TalvecAISystem::YesOrNo::No;
}

void TalvecAIEventsManager::CompanionGuardPosition(Vector3 position) {
    // A unit has one post at most. The former goes before its reference is overwritten, as nothing
    // else here could find it later.
    if (guardPost)
        guardPost->Destroy();
    guardPost = CreateEmpty(TalvecComponent->AIName + "'s position to guard", {.position = position});
    SetFollowerTarget(guardPost);
}

std::optional<Vector3> TalvecAIEventsManager::GuardedPosition() const {
    // The post outlives the guarding when the unit is told to follow somebody else, so its
    // existence alone proves nothing. Asking for it first also keeps a missing post from matching
    // a missing follow target.
    if (guardPost && TalvecComponent->CurrentFollowTarget == guardPost)
        return guardPost->transform.Position();
    return std::nullopt;
}

void TalvecAIEventsManager::StopFollowing() {
    TalvecComponent->m_NavMeshAgent->Stop();
}

void TalvecAIEventsManager::ResumeFollowing() {
    TalvecComponent->m_NavMeshAgent->Resume();
}
