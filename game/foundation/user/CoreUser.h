#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

/// Who plays: the name in rooms and in web requests, and the friends.
class CoreUser : public Component {
public:
    static void Describe(ClassOf<CoreUser>& it);

    static inline Instance<CoreUser> instance;

    struct UserDataClass {
        /// On the headset's platform; "0" where there is none.
        std::string Id = "0";
        std::string UserName;
        std::vector<std::string> Friends;
    };
    UserDataClass CurrentUser;

    /// The name by which others know the player; empty until one was chosen.
    const std::string& GetNickName() const { return CurrentUser.UserName; }
    /// Takes a name that the player has chosen, and keeps it for the next run.
    void SetUserName(const std::string& name);

    /// The platform has told the player's name.
    Event<> userNameChangedEvent;

private:
    void OnCreated() override;
};
