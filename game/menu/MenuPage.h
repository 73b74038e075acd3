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
        it.Field("afterPlanet", &MenuPage::afterPlanet);
        it.Field("lockText", &MenuPage::lockText);
        it.Field("listsRooms", &MenuPage::listsRooms);
    }

    MainMenuController::Section section = MainMenuController::Section::Home;
    /// The key of its name, which no other page of the section has.
    std::string tab;
    IconAsset sign;
    /// Its tab is locked until the player has won the campaign's missions there; `lockText` is the key of the
    /// text that says so.
    std::string afterPlanet, lockText;
    /// It tells of games that others play, so the menu goes online for it where it can.
    bool listsRooms = false;
};
