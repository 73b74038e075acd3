/*
 * Runs a keyboard that writes into its own line and hands over the result. Open shows it and
 * starts the editing, keys go through KeyContainer, and the line's events finish it: Confirmed
 * leads to OnEntered, Ended hides it.
 */
#include "game/spares/panels/PanelKeyboard.h"

#include "engine/panels/Keyboard.h"
#include "engine/panels/Typing.h"
#include "engine/text/Utf8.h"

void PanelKeyboard::Describe(ClassOf<PanelKeyboard>& it) {
    it.Field("KeyContainer", &PanelKeyboard::KeyContainer);
    it.Field("input", &PanelKeyboard::input);
    it.Method("HideKeyboard", &PanelKeyboard::HideKeyboard);
    it.Method("ClickKey", &PanelKeyboard::ClickKey);
    it.Method("Backspace", &PanelKeyboard::Backspace);
    it.Method("Enter", &PanelKeyboard::Enter);
    it.Method("ToggleShift", &PanelKeyboard::ToggleShift);
    it.Method("Domain", &PanelKeyboard::Domain);
}

void PanelKeyboard::OnCreated() {
    input->Confirmed.Add(*this, &PanelKeyboard::Finish);
    input->Ended.Add(*this, &PanelKeyboard::HideKeyboard);
}

void PanelKeyboard::Open(const std::string& text) {
    object.SetActive(true);
    input->SetText(text);
    Typing::Current().Edit(input);
}

void PanelKeyboard::HideKeyboard() {
    object.SetActive(false);
}

// Case comes from the shift key, not from the argument: "K" and "k" press the same key.
void PanelKeyboard::ClickKey(const std::string& character) {
    if (KeyboardVisible())
        KeyContainer->Press(LowerCase(character));
}

void PanelKeyboard::Domain(const std::string& text) {
    if (KeyboardVisible())
        input->Type(text);
}

void PanelKeyboard::Finish() {
    // The text is copied before the line is emptied, so OnEntered gets it whole and no old text
    // stays behind in the line.
    const std::string text = input->Get();
    input->SetText("");
    OnEntered(text);
}
