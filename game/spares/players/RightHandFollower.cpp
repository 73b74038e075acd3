/*
 * In each late frame, while follow is set and a player controller exists, copies the position and
 * rotation of its right hand anchor onto this object.
 */
#include "game/spares/players/RightHandFollower.h"

#include "game/player/ZelvorPlayerController.h"

void RightHandFollower::Describe(ClassOf<RightHandFollower>& it) {
    it.Field("follow", &RightHandFollower::follow);
}

void RightHandFollower::OnLateFrame() {
    if (!follow || !ZelvorPlayerController::instance)
        return;
    const Transform& hand = ZelvorPlayerController::instance->rightHandAnchor->transform;
    transform.SetPlace(hand.Position(), hand.Rotation());
}
