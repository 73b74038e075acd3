/*
 * Looks repeatedly whether the local player's head is in the box and then ends the match as won.
 * Ghosts, climbing giants and the dead are passed over.
 */
#include "game/match/volumes/EndVolumeController.h"

#include <algorithm>
#include <cmath>

#include "game/actors/ZelvorCharacter.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"

void EndVolumeController::Describe(ClassOf<EndVolumeController>& it) {
    it.Field("colliderTransform", &EndVolumeController::colliderTransform);
}

void EndVolumeController::OnFirstFrame() {
    Repeat(2, 0.2f, &EndVolumeController::CheckPlayerInVolume);
}

void EndVolumeController::CheckPlayerInVolume() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // A ghost's head and a giant's are anywhere, without the player having gone there.
    if (isBarred || !GameControllerBase::IsRunning() || !rig || rig->climbingEnabled || !rig->myCharacter ||
        rig->myCharacter->IsDead)
        return;
    if (Holds(rig->centerEyeAnchor->transform.Position()))
        GameControllerBase::instance->SetGameEnded(true);
}

// Draws the point towards the centre by the leeway, at most all the way, then compares it with
// half the cube's size in local space. In a box 2 m wide, a point 1.3 m out with 0.5 m of leeway
// becomes 0.8 m, or 0.4 locally, and is inside.
bool EndVolumeController::Holds(Vector3 point, float leeway) const {
    const Transform& box = colliderTransform->transform;
    const Vector3 outward = point - box.Position();
    const Vector3 seen = box.PointToLocal(point - outward.Normalized() * std::min(leeway, outward.Length()));
    return std::max({std::abs(seen.x), std::abs(seen.y), std::abs(seen.z)}) < 0.5f;
}
