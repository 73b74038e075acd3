/*
 * Edits a copy of another field's text, writing it back at Enter and raising that field's Ended so
 * that its listeners hear of it.
 */
#include "game/spares/panels/UI_BNKeyboard.h"

#include "engine/panels/TextField.h"

void UI_BNKeyboard::Describe(ClassOf<UI_BNKeyboard>& it) {
    it.Inherits<PanelKeyboard>();
    it.Field("name", &UI_BNKeyboard::name);
    it.Method("ShowKeyboard", &UI_BNKeyboard::ShowKeyboard);
}

void UI_BNKeyboard::ShowKeyboard() {
    Open(name ? name->Get() : "");
}

void UI_BNKeyboard::OnEntered(const std::string& text) {
    if (!name)
        return;
    name->SetText(text);
    name->Ended.Raise(text);
}
