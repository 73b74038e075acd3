#pragma once

#include "engine/maths/Quaternion.h"
#include "game/interaction/items/GraspelSettings.h"

/// How an item likes to be held: a part of `VRInteractableItem`. For each "global" flag that is set, the
/// shared value counts instead of its own; the getters tell the one that counts.
struct HoldSettings : GraspelSettings::SerializableSettings {
    static void Describe(ClassOf<HoldSettings>& it);

    using HoldType = GraspelSettings::HoldType;

    bool globalHoldType = false, globalFollowForce = false, globalThrowBoost = false;
    bool globalToggleToPickup = false, globalUseBreakDistance = false, globalBreakDistance = false;
    bool globalInteractionDistance = false, globalLimitAcceptedAction = false, globalAcceptedActions = false;

    /// As `followForce`, for turning.
    float followRotationForce = 1;
    /// What `interactionDistance` returns to at every pickup.
    float originalInteractionDistance = 0.1f;
    /// Every pickup counts as one from near.
    bool overwriteInteractionDistance = false;
    bool distanceGrabEnable = true;
    /// Also for players who have chosen that triggers don't grab.
    bool triggerAlwaysGrabs = false;

    /// Where it is as seen from the hand's point: from the left one, or from both while they are linked.
    Vector3 heldPosition;
    Quaternion heldRotation;
    bool linkedLeftAndRightHeldPositions = true;
    Vector3 heldPositionRightHand;
    Quaternion heldRotationRightHand;
    /// For holsters: how it lies in one.
    Vector3 slotDeltaPosition, slotDeltaRotation, slotDeltaScale;

    HoldType getHoldType() const;
    float getFollowForce() const;
    float getFollowRotationForce() const { return followRotationForce; }
    float getThrowBoost() const;
    /// Never for players who have chosen to hold the grip.
    bool getToggleToPickup() const;
    bool getUseBreakDistance() const;
    float getBreakDistance() const;
    float getInteractionDistance() const;
    bool getLimitAcceptedAction() const;
    const std::vector<std::string>& getAcceptedActions() const;

    bool CanAcceptMethod(const std::string& action) const;

private:
    const SerializableSettings& From(bool isGlobal) const;
};
