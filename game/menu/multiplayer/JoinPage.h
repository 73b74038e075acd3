#pragma once

#include "engine/panels/TextField.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"

/// Takes the buttons of the page of rooms to the menu.
class JoinPage : public Component {
public:
    static void Describe(ClassOf<JoinPage>& it) {
        it.Field("roomName", &JoinPage::roomName);
        it.Method("Connect", &JoinPage::Connect);
        it.Method("JoinByName", &JoinPage::JoinByName);
    }

    Ref<TextField> roomName;

    void Connect() { MultiplayerMenu::instance->SetMultiPlayerMode(); }
    void JoinByName() { MultiplayerMenu::instance->JoinByName(roomName); }
};
