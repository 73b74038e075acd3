#include "game/menu/multiplayer/AccessPicker.h"

#include "engine/panels/Typing.h"
#include "engine/rooms/RoomData.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"

void AccessPicker::Describe(ClassOf<AccessPicker>& it) {
    it.Field("access", &AccessPicker::access);
    it.Field("openToAll", &AccessPicker::openToAll);
    it.Field("password", &AccessPicker::password);
    it.Field("roomName", &AccessPicker::roomName);
    it.Method("Create", &AccessPicker::Create);
}

void AccessPicker::Create() {
    const Ref<TextField> needed = NeededField();
    if (needed && CleanName(needed->Get()).empty())
        return Typing::Current().Edit(needed);
    MultiplayerMenu& menu = *MultiplayerMenu::instance;
    menu.roomPswd = needed == password ? password->Get() : "";
    menu.privateRoomName = needed == roomName ? CleanName(roomName->Get()) : "";
    menu.CreateGame();
}

void AccessPicker::OnCreated() {
    access->Changed.Add(*this, &AccessPicker::Show);
}

void AccessPicker::Show() {
    access->SetTitles({LocalizationManager::GetText("Public"), LocalizationManager::GetText("With password"),
                       LocalizationManager::GetText("Private")});
    openToAll->SetActive(!NeededField());
    for (const Ref<TextField>& field : {password, roomName})
        field->object.SetActive(field == NeededField());
}

Ref<TextField> AccessPicker::NeededField() const {
    const auto chosen = static_cast<Access>(access->Index());
    if (chosen == Access::Public)
        return nullptr;
    return chosen == Access::WithPassword ? password : roomName;
}
