/*
 * Measures in each frame how far the expected ship is from this pad, and works the wind of the
 * sand effects by that distance. `landing` carries the state from frame to frame, and clearing
 * `actualDropship` ends the watch.
 */
#include "game/actors/rewards/DropshipLandFXController.h"

#include <utility>

#include "game/effects/weather/SandEffectController.h"

void DropshipLandFXController::Describe(ClassOf<DropshipLandFXController>& it) {
    it.Field("actualDropship", &DropshipLandFXController::actualDropship);
    it.Field("sandEffects", &DropshipLandFXController::sandEffects);
    it.Field("activationDist", &DropshipLandFXController::activationDist);
    it.Field("deactivationDist", &DropshipLandFXController::deactivationDist);
}

void DropshipLandFXController::OnFrame() {
    constexpr float QuickSwell = 0.02f;
    if (!actualDropship)
        return;
    const float distance = Distance(actualDropship->transform.Position(), transform.Position());
    // Who joins later may find it down already.
    const bool isDown = distance < deactivationDist;
    // With 30 and 1, a ship at 40 metres is ignored, one at 29 gets past this line, and one at 0.9
    // counts as down.
    if (!isDown && (landing || distance >= activationDist))
        return;
    // From the next frame on the first check returns, even if the ship takes off again.
    if (isDown)
        actualDropship = nullptr;
    if (std::exchange(landing, !isDown) == landing)
        return;
    for (const Ref<SandEffectController>& sand : sandEffects) {
        sand->waitingTime = QuickSwell;
        landing ? sand->ActivateWind() : sand->DeactivateWind();
    }
}
