#pragma once

#include "game/menu/MainMenuController.h"

/// Its object is there while its section of the menu is open.
class MenuPage : public Component {
public:
    static void Describe(ClassOf<MenuPage>& it) {
        it.Field("section", &MenuPage::section);
        it.Event("Opened", &MenuPage::Opened);
    }

    MainMenuController::Section section = MainMenuController::Section::Home;
    /// Also when its entry is pressed while it is open.
    Event<> Opened;

    void Show(bool isOpen) {
        object.SetActive(isOpen);
        if (isOpen)
            Opened.Raise();
    }
};
