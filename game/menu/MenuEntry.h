#pragma once

#include "game/menu/MainMenuController.h"

/// Makes the button on its object open a section of the menu, and be lit while that is open.
class MenuEntry : public Component {
public:
    static void Describe(ClassOf<MenuEntry>& it);

    MainMenuController::Section section = MainMenuController::Section::Home;

private:
    void OnFirstFrame() override;
    void Open() const;
    void Refresh() const;
};
