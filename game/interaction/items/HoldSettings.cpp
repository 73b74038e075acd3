/*
 * Decides, value by value, whether an item's own hold setting or the shared one counts. Each
 * getter passes its "global" flag to From and reads one field of the settings that it returns, so
 * an item can mix both sources. Two methods add rules of their own: the toggle also asks how the
 * player likes to grip, and CanAcceptMethod combines two getters.
 */
#include "game/interaction/items/HoldSettings.h"

#include <algorithm>

#include "game/foundation/platform/PlayerGear.h"

void HoldSettings::Describe(ClassOf<HoldSettings>& it) {
    it.Inherits<SerializableSettings>();
    it.Field("globalHoldType", &HoldSettings::globalHoldType);
    it.Field("globalFollowForce", &HoldSettings::globalFollowForce);
    it.Field("globalThrowBoost", &HoldSettings::globalThrowBoost);
    it.Field("globalToggleToPickup", &HoldSettings::globalToggleToPickup);
    it.Field("globalUseBreakDistance", &HoldSettings::globalUseBreakDistance);
    it.Field("globalBreakDistance", &HoldSettings::globalBreakDistance);
    it.Field("globalInteractionDistance", &HoldSettings::globalInteractionDistance);
    it.Field("globalLimitAcceptedAction", &HoldSettings::globalLimitAcceptedAction);
    it.Field("globalAcceptedActions", &HoldSettings::globalAcceptedActions);
    it.Field("followRotationForce", &HoldSettings::followRotationForce);
    it.Field("overwriteInteractionDistance", &HoldSettings::overwriteInteractionDistance);
    it.Field("distanceGrabEnable", &HoldSettings::distanceGrabEnable);
    it.Field("triggerAlwaysGrabs", &HoldSettings::triggerAlwaysGrabs);
    it.Field("heldPosition", &HoldSettings::heldPosition);
    it.Field("heldRotation", &HoldSettings::heldRotation);
    it.Field("linkedLeftAndRightHeldPositions", &HoldSettings::linkedLeftAndRightHeldPositions);
    it.Field("heldPositionRightHand", &HoldSettings::heldPositionRightHand);
    it.Field("heldRotationRightHand", &HoldSettings::heldRotationRightHand);
    it.Field("slotDeltaPosition", &HoldSettings::slotDeltaPosition);
    it.Field("slotDeltaRotation", &HoldSettings::slotDeltaRotation);
    it.Field("slotDeltaScale", &HoldSettings::slotDeltaScale);
}

// It returns a reference, not a copy, so a change to the shared settings is felt by items at once.
const GraspelSettings::SerializableSettings& HoldSettings::From(bool isGlobal) const {
    if (isGlobal)
        return GraspelSettings::instance->settings;
    return *this;
}

HoldSettings::HoldType HoldSettings::getHoldType() const {
    return From(globalHoldType).holdType;
}

float HoldSettings::getFollowForce() const {
    return From(globalFollowForce).followForce;
}

float HoldSettings::getThrowBoost() const {
    return From(globalThrowBoost).throwBoost;
}

bool HoldSettings::getUseBreakDistance() const {
    return From(globalUseBreakDistance).useBreakDistance;
}

// This has its own flag, apart from that of getUseBreakDistance: an item can decide for itself to
// slip and still take the shared distance.
float HoldSettings::getBreakDistance() const {
    return From(globalBreakDistance).breakDistance;
}

float HoldSettings::getInteractionDistance() const {
    return From(globalInteractionDistance).interactionDistance;
}

bool HoldSettings::getLimitAcceptedAction() const {
    return From(globalLimitAcceptedAction).limitAcceptedAction;
}

const std::vector<std::string>& HoldSettings::getAcceptedActions() const {
    return From(globalAcceptedActions).acceptedActions;
}

bool HoldSettings::getToggleToPickup() const {
    // The player's choice to hold comes first and overrules both the item's own value and the
    // shared one.
    return playerGear->Uses(&AppSettings::gripType) != AppSettings::GripType::Hold &&
           From(globalToggleToPickup).toggleToPickup;
}

bool HoldSettings::CanAcceptMethod(const std::string& action) const {
    // Without a limit every action is accepted, whatever the list says. With a limit and an empty
    // list none is. The limit and the list may come from different sources, as each has its own
    // flag.
    return !getLimitAcceptedAction() || std::ranges::count(getAcceptedActions(), action) > 0;
}
