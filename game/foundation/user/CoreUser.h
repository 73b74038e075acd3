#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "game/foundation/user/UserDataClass.h"
#include "game/foundation/user/UserService.h"

/// Who plays: the name in rooms and in web requests, and the friends. It is the saved name, unless the store
/// of this build has accounts and tells another.
class CoreUser : public Component {
public:
    static void Describe(ClassOf<CoreUser>& it);

    static inline Instance<CoreUser> instance;

    /// For accounts without a name.
    std::string debugUserName;

    UserDataClass CurrentUser;

    /// The store has told the player's name.
    Event<> userNameChangedEvent;

    /// The name by which others know the player; empty until one was chosen.
    const std::string& GetNickName() const { return CurrentUser.UserName; }
    /// Takes a name that the player has chosen, and keeps it for the next run.
    void SetUserName(const std::string& name);

    // Each asks the store's `UserService`, and throws where there is none.
    void GetOculusName();
    void GetFriendListOculus();
    void GetPicoName();

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    void StartOculus();
    void StartPico();
    void GetLoggedInUserCallback(const UserService::UserReply& message);
    void GetLoggedInUserFriendsCallback(const UserService::FriendsReply& message);
};
