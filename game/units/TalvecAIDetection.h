#pragma once

#include <vector>

#include "engine/physics/Layers.h"
#include "game/units/TalvecAISystem.h"

/// Decides what a unit fights: looks around now and then, chooses by distance and liking, and tells the
/// other peers. With nothing to fight it sends those who are bound for the base on their way.
class TalvecAIDetection : public Component {
public:
    static void Describe(ClassOf<TalvecAIDetection>& it);

    /// For how many looks around a target is left alone.
    static constexpr int LooksAtUnreachable = 10, LooksAtObstructed = 5;

    Ref<TalvecAISystem> TalvecComponent;
    Ref<SceneObject> CurrentObstruction;
    /// Whom a companion has noticed and will attack, and whom a passive unit has only noticed.
    Ref<ZelvorActor> CompanionTargetRef, PassiveTargetRef;
    /// The next search takes any enemy.
    bool SearchForRandomTarget = false;

    /// Takes the best enemy around. When there is none, the unit waits a little and then leaves the fight.
    void SearchForTarget();
    /// Takes the actor of this view as its target, here.
    void SetDetectedTarget(int id);
    void SetDetectedTargetAttacker(ZelvorActor& attacker);
    void TakeCompanionTarget();

    /// How much it wants this target; below 0 not at all.
    float CalculateTargetValue(const ZelvorActor& target) const;
    void Discard(Ref<SceneObject> target, int looks);
    bool IsDiscarded(Ref<SceneObject> target) const;

    /// Those who shoot can reach everything, unless the weapon is to be ignored.
    bool CanReachTarget(Ref<SceneObject> target, bool ignoreWeaponType);
    bool CanReachDestination(Vector3 destination);
    /// Finds out whether something stands between the muzzle and the target, and acts on it.
    void CheckForObstructions();
    /// What a shot at it would meet instead; none when the way is free.
    Ref<SceneObject> ObstructionBefore(ZelvorActor& target);

    /// One frame, for `TalvecAISystem`.
    void LookAroundInTime();

private:
    using Actors = std::vector<Ref<ZelvorActor>>;
    struct Discarded {
        Ref<SceneObject> target;
        int looksLeft = 0;
    };
    struct Candidate {
        Ref<ZelvorActor> actor;
        Ref<SceneObject> target;
        Vector3 place;
    };

    void OnCreated() override;

    void LookAround(const Actors& living);
    void ForgetDiscarded();
    void HeadForBase();

    /// The enemies in range that it would fight, in the order of their views.
    std::vector<Candidate> Candidates(const Actors& living) const;
    bool Notices(const Candidate& candidate);
    /// None when none will do.
    Ref<ZelvorActor> Choose(const std::vector<Candidate>& candidates);
    /// A wall that it stands at is worth biting after all.
    bool HoldsItUp(ZelvorActor& actor) const;
    /// Leaves one wall in four alone, so that a swarm spreads along them.
    bool DiscardTarget(Ref<SceneObject> target);
    void TakeAndTell(ZelvorActor& enemy);
    /// What other peers say that this unit has found: an enemy, and near enough.
    bool MayHaveFound(ZelvorActor& enemy) const;

    Ref<SceneObject> ObstructionOfArc(ZelvorActor& target);

    std::vector<Discarded> tempDiscardedTargets;
    float DetectionTimer = 0;
    LayerMask blockingLayers = AllLayers;
};
