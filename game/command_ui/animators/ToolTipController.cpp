/*
 * Listens to the control on the same object and shows or hides the shared panel. Entering starts a
 * wait or shows the tip at once; leaving stops the wait and hides it. Each controller keeps its
 * own text in `tip` and writes it only while the pointer is on its control, so that controls with
 * a common panel don't overwrite each other.
 */
#include "game/command_ui/animators/ToolTipController.h"

#include "engine/panels/Control.h"
#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"

void ToolTipController::Describe(ClassOf<ToolTipController>& it) {
    it.Field("infoPanel", &ToolTipController::infoPanel);
    it.Field("infoText", &ToolTipController::infoText);
    it.Field("tipKey", &ToolTipController::tipKey);
    it.Field("highlightedState", &ToolTipController::highlightedState);
    it.Field("showUpDelay", &ToolTipController::showUpDelay);
    it.Method("ShowTip", &ToolTipController::ShowTip);
    it.Method("SetToolTipText", &ToolTipController::SetToolTipText);
}

void ToolTipController::OnFirstFrame() {
    const Ref<Control> control = object.Get<Control>();
    control->Entered.Add(*this, &ToolTipController::OnPointerEnter);
    control->Left.Add(*this, &ToolTipController::OnPointerExit);
    // Without a key, `tip` stays empty unless SetToolTipText is called, and ShowTip then leaves
    // the panel's text alone.
    if (tipKey.empty())
        return;
    TranslateText();
    LocalizationManager::OnLanguageChanged->Add(*this, &ToolTipController::TranslateText);
}

void ToolTipController::TranslateText() {
    SetToolTipText(LocalizationManager::GetText(tipKey));
}

void ToolTipController::SetToolTipText(const std::string& newText) {
    tip = newText;
    if (mouseOver)
        infoText->SetText(tip);
}

void ToolTipController::OnPointerEnter() {
    mouseOver = true;
    if (showUpDelay > 0)
        waiting = Start(ShowLater());
    else
        ShowTip();
}

void ToolTipController::OnPointerExit() {
    mouseOver = false;
    // Checking mouseOver later would not be enough: if the pointer came back in time, the old wait
    // would show the tip too early.
    waiting.Stop();
    SetShown(false);
}

Routine ToolTipController::ShowLater() {
    co_await RealSeconds(showUpDelay);
    ShowTip();
}

void ToolTipController::ShowTip() {
    // It can also be called by name from outside, when no pointer may be there.
    if (!mouseOver)
        return;
    if (!tip.empty())
        infoText->SetText(tip);
    SetShown(true);
}

void ToolTipController::SetShown(bool shown) const {
    infoPanel->SetActive(shown);
    if (highlightedState)
        highlightedState->SetAlpha(shown ? 1 : 0);
}
