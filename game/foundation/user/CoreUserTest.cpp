/*
 * Checks how the player's name comes about, by starting the same game several times under
 * different stores. A fake account service is put into `userService` before the first scene and
 * keeps the callbacks it is given, so that a test can answer when it likes. What one start saves,
 * the next one finds.
 */
#include "game/foundation/user/CoreUser.h"

#include <gmock/gmock.h>

#include "engine/network/Network.h"
#include "game/foundation/settings/Saved.h"
#include "game/testing/ManagedGame.h"

namespace {

using testing::ElementsAre;
using Store = AppSettings::Store;

/// Answers when the test does.
struct TestAccounts : UserService {
    std::function<void(const UserReply&)> tellUser;
    std::function<void(const FriendsReply&)> tellFriends;
    int logins = 0;

    void Initialize() override {}
    // Only kept, not called: the test answers through `tellUser`, more than once if it wants.
    void RequestUser(std::function<void(const UserReply&)> reply) override { tellUser = reply; }
    void RequestFriends(std::function<void(const FriendsReply&)> reply) override { tellFriends = reply; }
    void LogIn() override { ++logins; }
    void AskWhoIsLoggedIn() override {}
};

class User : public testing::Test {
protected:
    // The service must be in place during the setup, because `CoreUser` asks for it as the game
    // starts.
    void StartOn(Store store) {
        game.Start([&](AppSettings& build) {
            build.currentStore = store;
            *userService = accounts;
        });
    }
    std::string Name() {
        std::string name;
        game.Do([&] { name = CoreUser::instance->GetNickName(); });
        return name;
    }

    std::shared_ptr<TestAccounts> accounts = std::make_shared<TestAccounts>();
    ManagedGame game;
};

TEST_F(User, AChosenNameGoesToTheRoomAndIsKept) {
    StartOn(Store::Steam);
    EXPECT_EQ(Name(), "");
    game.Do([] {
        network->PlayOffline();
        CoreUser::instance->SetUserName("Änne");
        EXPECT_EQ(network->Room().Me().nick, "Änne");
    });
    // "Anonymous" belongs to this store only. It must not be saved, or the third start would no
    // longer find "Änne".
    StartOn(Store::SideQuest);
    EXPECT_EQ(Name(), "Anonymous");
    StartOn(Store::Steam);
    EXPECT_EQ(Name(), "Änne");
}

TEST_F(User, TheStoresAccountReplacesTheSavedName) {
    game.Do([] { Saved::Write("PlayerName", "Ann"); });
    StartOn(Store::Oculus);
    int changes = 0;
    game.Do([&] {
        CoreUser& user = *CoreUser::instance;
        user.userNameChangedEvent.Listen([&] { ++changes; });
        accounts->tellUser({.error = "busy"});
        accounts->tellFriends({.error = "busy"});
        EXPECT_EQ(user.GetNickName() + " " + user.CurrentUser.Id, "Ann 0");

        // The greatest 64-bit number: an id that took a detour through a signed or floating type
        // would come out different. The empty name makes way for `debugUserName`.
        accounts->tellUser({.user = {"", 18446744073709551615u}});
        EXPECT_EQ(user.GetNickName() + " " + user.CurrentUser.Id,
                  user.debugUserName + " 18446744073709551615");
        accounts->tellUser({.user = {"Anna", 1}});
        accounts->tellFriends({.friends = {{"Ben"}, {"Cy"}}});
        EXPECT_EQ(user.GetNickName(), "Anna");
        EXPECT_THAT(user.CurrentUser.Friends, ElementsAre("Ben", "Cy"));
    });
    // Two good replies count; the two errors neither raise the event nor touch the name.
    EXPECT_EQ(changes, 2);
    EXPECT_THAT(game.TakeErrors(),
                ElementsAre("GetLoggedInUser error: busy", "GetLoggedInUserFriends error: busy"));
    // The account's "Anna" was never written over the saved "Ann".
    StartOn(Store::Steam);
    EXPECT_EQ(Name(), "Ann");
}

TEST_F(User, MissingAccountsAreAnErrorOnlyWhereTheStoreNeedsThem) {
    StartOn(Store::Pico);
    EXPECT_EQ(accounts->logins, 1);
    game.With([](AppSettings& settings) { EXPECT_TRUE(settings.useAlternativeBlood); });

    // From here on the game is given a null service. Pico passes over that in silence, Oculus logs
    // two errors.
    accounts.reset();
    StartOn(Store::Pico);
    game.With([](AppSettings& settings) { EXPECT_FALSE(settings.useAlternativeBlood); });
    EXPECT_THAT(game.TakeErrors(), testing::IsEmpty());
    StartOn(Store::Oculus);
    EXPECT_THAT(game.TakeErrors(),
                ElementsAre("Platform failed to initialize due to exception.", testing::_));
}

}  // namespace
