#include "game/tutorials/TutorialAlertController.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"

void TutorialAlertController::Describe(ClassOf<TutorialAlertController>& it) {
    it.Field("label", &TutorialAlertController::label);
}

void TutorialAlertController::SetParameters(const std::string& text, const std::string& icon) {
    label->SetText(LocalizationManager::GetText(text));
    label->SetIcon(icon);
}

void TutorialAlertController::HangOver(const Ref<SceneObject>& thing, Vector3 thingsOffset) {
    object.SetActive(bool(thing));
    alertObject = thing;
    offset = thingsOffset;
    OnLateFrame();
}

void TutorialAlertController::OnLateFrame() {
    if (alertObject)
        transform.SetPosition(alertObject->transform.Position() + offset);
}
