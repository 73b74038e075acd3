#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/PerGame.h"

/// The accounts of the store that a build is made for. Replies come in a later frame, on the game's thread.
class UserService {
public:
    virtual ~UserService() = default;

    struct User {
        std::string name;
        std::uint64_t id = 0;
    };
    struct UserReply {
        /// Empty when all went well.
        std::string error;
        User user;
    };
    struct FriendsReply {
        std::string error;
        std::vector<User> friends;
    };

    /// Throws when the store's software is not there.
    virtual void Initialize() = 0;
    virtual void RequestUser(std::function<void(const UserReply&)> reply) = 0;
    virtual void RequestFriends(std::function<void(const FriendsReply&)> reply) = 0;
    /// For stores that answer through `PicoCallbacks`.
    virtual void LogIn() = 0;
    virtual void AskWhoIsLoggedIn() = 0;
};

/// A build for such a store puts its own here before the first scene.
inline PerGame<std::shared_ptr<UserService>> userService;
