#include "game/match/volumes/EndVolumeController.h"

#include <algorithm>
#include <cmath>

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
    // A giant's head is anywhere, without the player having gone there.
    if (!GameControllerBase::IsRunning() || !rig || rig->climbingEnabled)
        return;
    const Vector3 head =
        colliderTransform->transform.PointToLocal(rig->centerEyeAnchor->transform.Position());
    if (std::max({std::abs(head.x), std::abs(head.y), std::abs(head.z)}) < 0.5f)
        GameControllerBase::instance->SetGameEnded(true);
}
