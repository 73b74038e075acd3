/*
 * Keeps a badge over a thing and its words up to date. SetParameters stores what to say and
 * HangOver where, while OnLateFrame puts both on the panel anew every frame. SetParameters should
 * come first, as HangOver already shows the stored words and deed.
 */
#include "game/tutorials/TutorialAlertController.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/player/ControlSign.h"
#include "game/player/ZelvorPlayerController.h"

void TutorialAlertController::Describe(ClassOf<TutorialAlertController>& it) {
    it.Field("label", &TutorialAlertController::label);
    it.Field("control", &TutorialAlertController::control);
}

void TutorialAlertController::SetParameters(const std::string& text, const std::string& icon,
                                            Controls::Deed firstDeed) {
    words = text;
    label->SetIcon(icon);
    deed = firstDeed;
    control->object.SetActive(deed != Controls::Deed::None);
}

void TutorialAlertController::HangOver(const Ref<SceneObject>& thing, Vector3 thingsOffset) {
    object.SetActive(bool(thing));
    alertObject = thing;
    offset = thingsOffset;
    // Called at once, so the badge doesn't show for a frame at its former place.
    OnLateFrame();
}

void TutorialAlertController::OnLateFrame() {
    if (alertObject)
        transform.SetPosition(alertObject->transform.Position() + offset);
    // Who has taken the multitool selects the thing itself, and then finds the deed in the menu.
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // Just HandMenu is swapped, and only while the multitool is held; putting it away brings back
    // the stored words and deed.
    const bool isInHand = deed == Controls::Deed::HandMenu && rig && rig->HoldsMultitool();
    control->deed = isInHand ? Controls::Deed::Fire : deed;
    label->SetText(LocalizationManager::GetText(isInHand ? "HintSelect" : words));
}
