/*
 * Joins the lobby's selector and password field to the access of the room. Choose and TakePassword
 * pass changes to PasswordCheck, and Show draws what the session holds, after each event of the
 * room and each change of language.
 */
#include "game/menu/multiplayer/LobbyAccess.h"

#include "engine/network/Network.h"
#include "engine/panels/Typing.h"
#include "engine/text/Guid.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/PasswordCheck.h"

namespace {

void Change(const std::string& password, bool isPrivate) {
    CorePhotonLauncher::instance->object.Get<PasswordCheck>()->ChangeAccess(password, isPrivate);
}

}  // namespace

void LobbyAccess::Describe(ClassOf<LobbyAccess>& it) {
    it.Field("access", &LobbyAccess::access);
    it.Field("password", &LobbyAccess::password);
}

void LobbyAccess::OnFirstFrame() {
    access->Changed.Add(*this, &LobbyAccess::Choose);
    password->Ended.Add(*this, &LobbyAccess::TakePassword);
    network->RoomEntered.Add(*this, &LobbyAccess::Show);
    network->RoomChanged.Add(*this, &LobbyAccess::Show);
    network->PropertiesChanged.Add(*this, &LobbyAccess::Show);
    network->MasterChanged.Add(*this, &LobbyAccess::Show);
    LocalizationManager::OnLanguageChanged->Add(*this, &LobbyAccess::Show);
    Show();
}

void LobbyAccess::Choose(int chosen) {
    // Public and private both go without a password and differ only in the flag.
    if (chosen != WithPassword)
        return Change("", chosen == Private);
    // Nothing is sent yet: TakePassword does that when the typing ends.
    password->object.SetActive(true);
    Typing::Current().Edit(password);
}

void LobbyAccess::TakePassword(const std::string& typed) {
    // The room stays as it was until there is one.
    if (!typed.empty() && typed != *CorePhotonLauncher::sessionPassword)
        Change(typed, false);
    // Without a new password this still lets the selector return to the room's real access.
    Show();
}

void LobbyAccess::Show() {
    // An event in the room would otherwise replace what the player is just typing.
    if (Typing::Current().Field() == password)
        return;
    const bool isProtected = PasswordCheck::IsProtected();
    std::vector<std::string> titles;
    // The order is that of Access. "Private" must stay last, so that removing it leaves the other
    // indices as they are.
    for (const char* key : {"Public", "With password", "Private"})
        titles.push_back(LocalizationManager::GetText(key));
    if (IsGuid(network->Room().Name()))
        titles.pop_back();
    access->SetTitles(titles);
    access->ShowIndex(isProtected ? WithPassword : *CorePhotonLauncher::isPrivate ? Private : Public);
    access->object.SetActive(network->Client().IsOnline());
    password->SetText(*CorePhotonLauncher::sessionPassword);
    password->object.SetActive(isProtected && network->Room().IsMaster());
}
