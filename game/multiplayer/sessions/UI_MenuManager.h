#pragma once

#include <string>

#include "engine/panels/Text.h"

/// Shows one panel while the player is in a room, and another while not. The launcher tells it which.
class UI_MenuManager : public Component {
public:
    static void Describe(ClassOf<UI_MenuManager>& it) {
        it.Field("NoRoomPanel", &UI_MenuManager::NoRoomPanel);
        it.Field("RoomPanel", &UI_MenuManager::RoomPanel);
        it.Field("txtConnectedToRoomMessage", &UI_MenuManager::txtConnectedToRoomMessage);
    }

    Ref<SceneObject> NoRoomPanel, RoomPanel;
    Ref<Text> txtConnectedToRoomMessage;

    void SetUIConnectedToRoom(const std::string& message) { Show(true, message); }
    void SetUIDisconnected() { Show(false, ""); }

private:
    void Show(bool isInRoom, const std::string& message) {
        NoRoomPanel->SetActive(!isInRoom);
        RoomPanel->SetActive(isInRoom);
        txtConnectedToRoomMessage->SetText(message);
    }
};
