#pragma once

#include <optional>

#include "game/units/TalvecAISystem.h"

/// How the game steers a unit. All but `ClearTarget` acts on this peer's copy: callers run it on every peer,
/// from a remote call of their own.
class TalvecAIEventsManager : public Component {
public:
    static void Describe(ClassOf<TalvecAIEventsManager>& it);

    Ref<TalvecAISystem> TalvecComponent;

    // These two outlast fights.
    void ChangeBehavior(TalvecAISystem::CurrentBehavior behavior);
    void ChangeConfidence(TalvecAISystem::ConfidenceType confidence);
    void ChangeWanderType(TalvecAISystem::WanderType type);

    /// A coward ignores it. The unit chases this target however far it goes.
    void SetCombatTarget(Ref<SceneObject> target);
    /// On every peer, by the unit's owner. Not for what runs on every peer anyway: the late word of one would
    /// erase the next target of the others.
    void ClearTarget(bool clearFollower = false);
    /// Only here. It goes on following.
    void ClearTargetNetworked();

    void SetDestination(Ref<SceneObject> destination);
    /// It turns as it goes.
    void HeadFor(Vector3 position);
    /// Turns it there at once.
    void SetDestinationPosition(Vector3 position);

    void SetFollowerTarget(Ref<SceneObject> target);
    /// Follows a place instead of somebody.
    void CompanionGuardPosition(Vector3 position);
    /// None unless that is what it follows.
    std::optional<Vector3> GuardedPosition() const;
    void StopFollowing();
    void ResumeFollowing();

private:
    void OnCreated() override;
    void OnDestroyed() override;

    Ref<SceneObject> guardPost;
};
