/*
 * Listens to a `KeyboardInput` while enabled, and keeps what was typed in the text itself: each
 * key reads it, changes it and sets it again. Enter is only passed on, and leaves the text as it
 * is.
 */
#include "game/spares/panels/VRKeyboardTextBox.h"

#include "engine/panels/Text.h"
#include "engine/text/Utf8.h"

void VRKeyboardTextBox::Describe(ClassOf<VRKeyboardTextBox>& it) {
    it.Field("input", &VRKeyboardTextBox::input);
    it.Field("textBox", &VRKeyboardTextBox::textBox);
    it.Event("enterPressedEvent", &VRKeyboardTextBox::enterPressedEvent);
}

void VRKeyboardTextBox::OnEnabled() {
    if (!textBox)
        textBox = object.Get<Text>();
    input->keyPressed.Add(*this, &VRKeyboardTextBox::KeyInputPressed);
    input->backSpacePressed.Add(*this, &VRKeyboardTextBox::BackspacePressed);
    input->enterPressed.Add(*this, &VRKeyboardTextBox::EnterPressed);
}

void VRKeyboardTextBox::OnDisabled() {
    // Without an input there is nothing to stop listening to.
    if (!input)
        return;
    input->keyPressed.Remove(*this, &VRKeyboardTextBox::KeyInputPressed);
    input->backSpacePressed.Remove(*this, &VRKeyboardTextBox::BackspacePressed);
    input->enterPressed.Remove(*this, &VRKeyboardTextBox::EnterPressed);
}

void VRKeyboardTextBox::KeyInputPressed(std::string data) {
    textBox->SetPlainText(textBox->Get() + data);
}

void VRKeyboardTextBox::BackspacePressed() {
    // Counts characters rather than bytes: "né" loses its last letter whole, though that takes two
    // bytes in UTF-8. An empty text is kept out, as its count would become -1.
    if (!textBox->Get().empty())
        textBox->SetPlainText(FirstCharacters(textBox->Get(), CountCharacters(textBox->Get()) - 1));
}
