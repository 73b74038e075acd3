#pragma once

#include "engine/panels/IconAsset.h"
#include "game/menu/MainMenuController.h"

/// Its object is there while its section of the menu is open. Several pages of one section are its tabs, in
/// the order of the scene; `MenuTabs` shows them.
class MenuPage : public Component {
public:
    static void Describe(ClassOf<MenuPage>& it) {
        it.Field("section", &MenuPage::section);
        it.Field("tab", &MenuPage::tab);
        it.Field("sign", &MenuPage::sign);
    }

    MainMenuController::Section section = MainMenuController::Section::Home;
    /// The key of its name, which no other page of the section has.
    std::string tab;
    IconAsset sign;
};
