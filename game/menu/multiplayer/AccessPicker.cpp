/*
 * Starts a custom game from a small form. The index of the selector decides which text field is
 * needed, and that in turn decides what Show displays, what IsReady checks and what Create puts
 * into the room. Show runs at each change of the selector and whenever the page is enabled.
 */
#include "game/menu/multiplayer/AccessPicker.h"

#include "engine/panels/Typing.h"
#include "engine/rooms/RoomData.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/menu/multiplayer/LastGame.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/tutorials/NewcomerQuestion.h"

void AccessPicker::Describe(ClassOf<AccessPicker>& it) {
    it.Field("access", &AccessPicker::access);
    it.Field("forOnline", &AccessPicker::forOnline);
    it.Field("forOffline", &AccessPicker::forOffline);
    it.Field("password", &AccessPicker::password);
    it.Field("roomName", &AccessPicker::roomName);
    it.Field("lobbyFirst", &AccessPicker::lobbyFirst);
    it.Event("AccessShown", &AccessPicker::AccessShown);
    it.Method("Create", &AccessPicker::Create);
}

// The room is put together before the question to newcomers and handed over by value, so what
// happens to the fields meanwhile does not change it.
void AccessPicker::Create() {
    MultiplayerMenu& menu = *MultiplayerMenu::instance;
    const Ref<TextField> needed = NeededField();
    // This comes before the check, so level and rules are remembered even if a password is still
    // missing.
    LastGame::Keep();
    if (Chosen() == Access::Offline)
        menu.StartOfflineGame();
    else if (IsReady())
        NewcomerQuestion::AskBefore(
            [&menu, room = MultiplayerMenu::NewRoom{
                        .roomPswd = needed == password ? password->Get() : "",
                        .privateName = needed == roomName ? CleanName(roomName->Get()) : "",
                        .meetsInLobby = lobbyFirst->IsOn()}] { menu.CreateGame(room); });
}

bool AccessPicker::IsReady() const {
    const Ref<TextField> needed = NeededField();
    // The entry is judged after CleanName, so one of which nothing is left counts as missing.
    if (!needed || !CleanName(needed->Get()).empty())
        return true;
    needed->SetHint(
        LocalizationManager::GetText(needed == password ? "Password missing" : "Room name missing"),
        "warning");
    SoundManager::instance->PlayError();
    Typing::Current().Edit(needed);
    return false;
}

void AccessPicker::OnCreated() {
    access->Changed.Add(*this, &AccessPicker::Show);
}

void AccessPicker::Show() {
    std::vector<std::string> titles;
    // The order must be that of Access, because Chosen turns the index straight into that type.
    for (const char* key : {"Nobody", "Everybody", "With password", "With room name"})
        titles.push_back(LocalizationManager::GetText(key));
    access->SetTitles(titles);
    forOffline->SetActive(Chosen() == Access::Offline);
    forOnline->SetActive(Chosen() != Access::Offline);
    // When no field is needed, NeededField is null and both are hidden.
    for (const Ref<TextField>& field : {password, roomName})
        field->object.SetActive(field == NeededField());
    AccessShown.Raise();
}

Ref<TextField> AccessPicker::NeededField() const {
    if (Chosen() == Access::WithPassword)
        return password;
    return Chosen() == Access::Private ? roomName : nullptr;
}
