#include "game/player/flat/FPSHud.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/vehicles/guns/GunHandles.h"

void FPSHud::Describe(ClassOf<FPSHud>& it) {
    it.Field("crosshair", &FPSHud::crosshair);
    it.Field("dot", &FPSHud::dot);
}

void FPSHud::OnLateFrame() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    const bool aims = object.GetAbove<FPSController>()->PointsAhead() && !(loading && loading->IsVisible());
    // Once a match has ended there is something to see, and nothing to shoot.
    const bool hasEnded = AppSettings::instance->gameState == GameState::GameEnded;
    dot->SetActive(aims && (rig.hoveringUI || !hasEnded));
    // A mounted gun has a crosshair of its own, which lies where its shots will land.
    const Ref<GunHandles> gun = GunHandles::HeldBy(*rig.RightHand);
    crosshair->SetActive(aims && !gun && !rig.hoveringUI && !rig.IsDead() && !hasEnded);
}
