/*
 * Keeps a sign beside the main hand that shows the icon and title of the current ground job. It
 * asks for everything anew in each late frame, so a change of tool, hand or language needs no
 * signal.
 */
#include "game/editor/ground/ToolSign.h"

#include "engine/panels/Canvas.h"
#include "engine/panels/Text.h"
#include "game/editor/ground/GroundTool.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/hands/HandSign.h"

void ToolSign::Describe(ClassOf<ToolSign>& it) {
    it.Field("sign", &ToolSign::sign);
    it.RunsAfter<VRInteractor>();
}

void ToolSign::OnLateFrame() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    sign->SetActive(!AppSettings::instance->FPSMode && rig.HoldsMultitool() && !rig.MainHand()->overUI);
    // A hidden sign may keep an old text, since it is filled in the same frame in which it appears
    // again.
    if (!sign->IsActiveSelf())
        return;
    const GroundJob& job = GroundTool::instance->GetJob();
    const Ref<Text> text = sign->GetBelow<Text>();
    text->SetIcon(job.sign);
    text->SetText(LocalizationManager::GetText(job.title));
    PlaceBesideHand(sign->transform, *rig.MainHand(), sign->Get<Canvas>()->Extent().x);
}
