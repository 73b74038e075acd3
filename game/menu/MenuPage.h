#pragma once

#include "game/menu/MainMenuController.h"

/// Its object is there while its section of the menu is open.
class MenuPage : public Component {
public:
    static void Describe(ClassOf<MenuPage>& it) { it.Field("section", &MenuPage::section); }

    MainMenuController::Section section = MainMenuController::Section::Home;
};
