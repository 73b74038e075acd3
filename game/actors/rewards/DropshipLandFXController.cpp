#include "game/actors/rewards/DropshipLandFXController.h"

#include "game/effects/weather/SandEffectController.h"

void DropshipLandFXController::Describe(ClassOf<DropshipLandFXController>& it) {
    it.Field("actualDropship", &DropshipLandFXController::actualDropship);
    it.Field("sandEffects", &DropshipLandFXController::sandEffects);
    it.Field("activationDist", &DropshipLandFXController::activationDist);
    it.Field("deactivationDist", &DropshipLandFXController::deactivationDist);
}

void DropshipLandFXController::OnFrame() {
    constexpr float QuickSwell = 0.02f;
    if (!actualDropship || Distance(actualDropship->transform.Position(), transform.Position()) >=
                               (landing ? deactivationDist : activationDist))
        return;
    landing = !landing;
    for (const Ref<SandEffectController>& sand : sandEffects) {
        sand->waitingTime = QuickSwell;
        landing ? sand->ActivateWind() : sand->DeactivateWind();
    }
    if (!landing)
        actualDropship = nullptr;
}
