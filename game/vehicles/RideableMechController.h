#pragma once

#include "engine/objects/SceneObject.h"

class Animator;
class BoxCollider;
class TalvecAISystem;
class VehicleSeats;

/// Lets its owner pilot a unit once that has been given a cockpit. Its mind rests meanwhile, and afterwards
/// it defends the spot where it was left. It belongs beside the unit, its `VehicleSeats` and a
/// `NetworkTransform` that is switched off.
class RideableMechController : public Component {
public:
    static void Describe(ClassOf<RideableMechController>& it);

    /// Deeper while it is piloted, so that what bites it stays before the glass. May be none.
    Ref<BoxCollider> mechCollider;
    /// Cockpit and guns, and the moves of a steady gait: on while it is piloted.
    Ref<SceneObject> rideableMech;
    Ref<Animator> anim;
    /// Its size from the upgrade on, in which the cockpit fits a standing player.
    float rideableScale = 1;

    /// On this peer: upgrades are finished on all of them, and told to newcomers.
    void SetMechAsRideable();

private:
    void OnCreated() override;
    void OnFrame() override;

    void FollowPilot();
    void Possess();
    void Release();
    void Rock();
    /// Its owner points at it, or has only just paid for the cockpit, is near and has ordered nothing since.
    bool IsAwaitingPilot() const;
    void StandForPilot();

    Ref<TalvecAISystem> thisTalvec;
    Ref<VehicleSeats> seats;
    bool isStanding = false;
    float secondsToWait = 0;
};
