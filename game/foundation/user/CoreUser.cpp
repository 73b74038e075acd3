/*
 * Finds out the player's name and friends, depending on the store, and keeps them in CurrentUser.
 * The saved name is read on creation; on the first frame the store's service may be asked, and its
 * replies arrive through callbacks that replace the name or leave it. SetUserName changes it in
 * the network, in the saved settings and in CurrentUser.
 */
#include "game/foundation/user/CoreUser.h"

#include <stdexcept>

#include "engine/network/Network.h"
#include "engine/objects/SceneObject.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/user/Anonymous.h"
#include "game/foundation/utilities/CoreUtils.h"

namespace {

UserService& Service() {
    // Throws instead of returning nothing, so callers must catch. StartOculus then quits the game,
    // while StartPico goes on with the saved name.
    if (!*userService)
        throw std::runtime_error("This build can't reach the accounts of its store");
    return **userService;
}

}  // namespace

void CoreUser::Describe(ClassOf<CoreUser>& it) {
    it.Field("debugUserName", &CoreUser::debugUserName);
    it.Event("userNameChangedEvent", &CoreUser::userNameChangedEvent);
    it.Method("SetUserName", &CoreUser::SetUserName);
}

void CoreUser::OnCreated() {
    if (instance) {
        object.Destroy();
        return;
    }
    instance = *this;
    object.Persist();
    Saved::Read(AppSettings::playerNamePrefKey, CurrentUser.UserName);
}

void CoreUser::OnFirstFrame() {
    using enum AppSettings::Store;
    const AppSettings::Store store = AppSettings::instance->currentStore;
    // No service is asked for these two, so the name read in OnCreated stands.
    if (store == Steam || store == PSVR)
        return;
    LogInfo("Initialising the platform");
    if (store == Oculus)
        StartOculus();
    else if (store == Pico)
        StartPico();
    else
        CurrentUser.UserName = Anonymous;
}

void CoreUser::SetUserName(const std::string& name) {
    if (network->Client().IsConnected())
        network->Client().SetNick(name);
    Saved::Write(AppSettings::playerNamePrefKey, name);
    CurrentUser.UserName = name;
}

void CoreUser::StartOculus() {
    try {
        // Has to succeed before the requests below. If it throws, the game is told to quit, and
        // the return keeps them from being sent.
        Service().Initialize();
    } catch (const std::exception& error) {
        LogError("Platform failed to initialize due to exception.");
        LogError(error.what());
        CoreUtils::Quit();
        return;
    }
    LogInfo("Fetching the player's name and friends");
    GetOculusName();
    GetFriendListOculus();
}

void CoreUser::StartPico() {
    try {
        GetPicoName();
        AppSettings::instance->useAlternativeBlood = true;
    } catch (const std::exception& error) {
        LogInfo(std::string("The saved name stays. ") + error.what());
    }
}

void CoreUser::GetOculusName() {
    // The reply may come when this component is gone. The Ref is checked then, and the reply
    // dropped.
    Service().RequestUser([self = Ref<CoreUser>(*this)](const UserService::UserReply& message) {
        if (self)
            self->GetLoggedInUserCallback(message);
    });
}

void CoreUser::GetFriendListOculus() {
    Service().RequestFriends([self = Ref<CoreUser>(*this)](const UserService::FriendsReply& message) {
        if (self)
            self->GetLoggedInUserFriendsCallback(message);
    });
}

void CoreUser::GetPicoName() {
    Service().LogIn();
}

void CoreUser::GetLoggedInUserCallback(const UserService::UserReply& message) {
    // After an error the earlier name stays, and nobody is told of a change.
    if (!message.error.empty()) {
        LogError("GetLoggedInUser error: " + message.error);
        return;
    }
    CurrentUser.UserName = message.user.name.empty() ? debugUserName : message.user.name;
    CurrentUser.Id = std::to_string(message.user.id);
    // Raised last, so that listeners find both the new name and the new id.
    userNameChangedEvent.Raise();
}

void CoreUser::GetLoggedInUserFriendsCallback(const UserService::FriendsReply& message) {
    if (!message.error.empty()) {
        LogError("GetLoggedInUserFriends error: " + message.error);
        return;
    }
    for (const UserService::User& one : message.friends)
        CurrentUser.Friends.push_back(one.name);
}
