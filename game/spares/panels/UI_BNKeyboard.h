#pragma once

#include "game/spares/panels/PanelKeyboard.h"

/// Edits a copy of what another field holds, and writes it back at Enter. Kept for panels on which numbers
/// are typed with the pointer alone.
class UI_BNKeyboard : public PanelKeyboard {
public:
    static void Describe(ClassOf<UI_BNKeyboard>& it);

    /// That field, which then tells that its editing has ended. May be none.
    Ref<TextField> name;

    void ShowKeyboard();

private:
    void OnEntered(const std::string& text) override;
};
