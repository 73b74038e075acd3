#include "game/editor/ground/ToolSign.h"

#include "engine/panels/Text.h"
#include "game/editor/ground/GroundTool.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

void ToolSign::Describe(ClassOf<ToolSign>& it) {
    it.Field("sign", &ToolSign::sign);
    it.RunsAfter<VRInteractor>();
}

void ToolSign::OnLateFrame() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    sign->SetActive(!AppSettings::instance->FPSMode && rig.HoldsMultitool() && !rig.MainHand()->overUI);
    if (!sign->IsActiveSelf())
        return;
    const GroundJob& job = GroundTool::instance->GetJob();
    const Ref<Text> text = sign->GetBelow<Text>();
    text->SetIcon(job.sign);
    text->SetText(LocalizationManager::GetText(job.title));
    // Right above it, it would hide what the tool is pointed at.
    constexpr float Beside = 0.13f, Above = 0.05f, ForUnit = 0.0003f;
    const float size = rig.transform.LocalScale().x;
    const Transform& eyes = rig.centerEyeAnchor->transform;
    const float side = rig.MainHand()->IsLeftHand() ? -Beside : Beside;
    sign->transform.SetLocalScale(Vector3::One * (ForUnit * size));
    sign->transform.SetPlace(
        rig.MainHand()->transform.Position() + eyes.Rotation() * Vector3{side, Above, 0} * size,
        eyes.Rotation());
}
