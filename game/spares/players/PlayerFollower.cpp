/*
 * Places its object beside the player's eyes late in each frame, unless `follow` is off or there
 * is no rig.
 */
#include "game/spares/players/PlayerFollower.h"

#include "game/player/ZelvorPlayerController.h"

void PlayerFollower::Describe(ClassOf<PlayerFollower>& it) {
    it.Field("follow", &PlayerFollower::follow);
}

void PlayerFollower::OnLateFrame() {
    if (!follow || !ZelvorPlayerController::instance)
        return;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    // The flattened axis keeps the object at eye height when the head leans.
    transform.SetPosition(eyes.Position() - eyes.Right().Flat());
}
