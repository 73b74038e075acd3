/*
 * Opens the keyboard with a given text or with the one left in its field, and raises both its own
 * event and the shared one at Enter.
 */
#include "game/spares/panels/VRCoreKeyboard.h"

#include "engine/panels/TextField.h"
#include "game/foundation/sound/SoundManager.h"

void VRCoreKeyboard::Describe(ClassOf<VRCoreKeyboard>& it) {
    it.Inherits<PanelKeyboard>();
    it.Event("Typed", &VRCoreKeyboard::Typed);
    it.Method("AskForWords", &VRCoreKeyboard::AskForWords);
}

void VRCoreKeyboard::ShowKeyboard(const std::string& initialText, int type) {
    // Has to be read before the next line sets the new kind, as it asks whether the last text was
    // a password.
    const bool goesOn = initialText.empty() && input->kind != TextField::Kind::Password;
    input->kind = type == Password ? TextField::Kind::Password : TextField::Kind::Words;
    Open(goesOn ? input->Get() : initialText);
    if (SoundManager::instance)
        SoundManager::instance->PlayOpenMenu();
}

void VRCoreKeyboard::OnDisabled() {
    // Silent when only a parent was switched off, since the object itself then still counts as
    // active.
    if (SoundManager::instance && !object.IsActiveSelf())
        SoundManager::instance->PlayCloseMenu();
}

void VRCoreKeyboard::OnEntered(const std::string& text) {
    Typed.Raise(text);
    FinishedTyping->Raise(text);
}
