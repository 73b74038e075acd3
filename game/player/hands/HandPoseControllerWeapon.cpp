/*
 * Adds a message handler that marks the hand holding a gun as being on its trigger, which lets
 * Wanted in the base class bend the index finger.
 */
#include "game/player/hands/HandPoseControllerWeapon.h"

#include "game/interaction/VRInteractableItem.h"

void HandPoseControllerWeapon::Describe(ClassOf<HandPoseControllerWeapon>& it) {
    it.Inherits<HandPoseController>();
    it.Method("CheckForTrigger", &HandPoseControllerWeapon::CheckForTrigger);
}

void HandPoseControllerWeapon::CheckForTrigger(const ValueList& args) {
    const Ref<VRInteractableItem> gun = Argument<Ref<VRInteractableItem>>::From(args.at(0));
    // The hand is found through heldBy, so the message about letting go has to come while that is
    // still set, or isOnTrigger stays as it was.
    if (gun && gun->heldBy)
        HandOn(gun->heldBy->IsLeftHand()).isOnTrigger = std::get<bool>(args.at(2));
}
