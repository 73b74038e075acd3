#include "game/editor/pages/HandMenuHint.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

void HandMenuHint::Describe(ClassOf<HandMenuHint>& it) {
    it.Field("sign", &HandMenuHint::sign);
}

void HandMenuHint::OnLateFrame() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    wasOpen |= rig.contextualUIOpen;
    sign->SetActive(!wasOpen && !AppSettings::instance->FPSMode && rig.myCharacter &&
                    !(loading && loading->IsVisible()));
    if (!sign->IsActiveSelf())
        return;
    constexpr float Above = 0.14f;
    const Vector3 place = rig.SecondaryHand()->transform.Position() + Vector3::Up * Above;
    sign->transform.SetPlace(place, Quaternion::Look(place - rig.centerEyeAnchor->transform.Position()));
}
