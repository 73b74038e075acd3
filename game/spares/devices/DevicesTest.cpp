/*
 * Runs the device components inside a whole game: one test sets up a rule for each case and looks
 * at what it hid, the other sends account replies as messages and looks at the user that results.
 */
#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/spares/devices/EnableByPlatform.h"
#include "game/spares/devices/PicoCallbacks.h"
#include "game/testing/WholeGame.h"

namespace {

class Devices : public testing::Test {
protected:
    // The managers come first, because the components under test use AppSettings and CoreUser
    // through their instances.
    void SetUp() override {
        game.Do([] { Create(*Template("Managers")); });
    }

    WholeGame game;
};

TEST_F(Devices, ObjectsSwitchByDeviceAndPlayers) {
    using Device = AppSettings::DeviceType;
    // The device has to match and the players have to suffice: with one player, asking for -1 or 1
    // switches and asking for 2 does not. The wrong device fails whatever the number.
    const struct {
        Device device;
        int players;
        bool switches;
    } cases[] = {{Device::PC, -1, true},
                 {Device::PC, 1, true},
                 {Device::PC, 2, false},
                 {Device::Standalone, -1, false}};
    for (const auto& each : cases) {
        Ref<SceneObject> hidden;
        // The fields are filled in the same call that creates the rule, before the step whose
        // first frame reads them.
        game.Do([&] {
            const Ref<EnableByPlatform> rule = CreateEmpty("Rule")->Add<EnableByPlatform>();
            rule->ifDeviceType = each.device;
            rule->AndNumPlayers = each.players;
            rule->disableObjects = {hidden = CreateEmpty("Costly")};
        });
        game.Step();
        EXPECT_EQ(hidden->IsActive(), !each.switches) << each.players;
    }
}

TEST_F(Devices, AnAccountNamesThePlayerOnlyWithAWholeReply) {
    game.Do([&] {
        const Ref<SceneObject> account = CreateEmpty("Account");
        account->Add<PicoCallbacks>();
        account->Send("UserInfoCallback",
                      R"({"ret_code": "0000", "data": {"username": "Rook", "openid": 17}})");
        // Without ret_code this reply is ignored and raises no error. The next one has the code
        // but no openid, so it fails before the user is changed.
        account->Send("UserInfoCallback", R"({"data": {"username": "Other", "openid": 18}})");
        account->Send("UserInfoCallback", R"({"ret_code": "1", "data": {"username": "Other"}})");
        EXPECT_EQ(CoreUser::instance->GetNickName(), "Rook");
        EXPECT_EQ(CoreUser::instance->CurrentUser.Id, "17");
    });
    // The one error is that of the third reply.
    EXPECT_EQ(game.TakeErrors().size(), 1u);
}

}  // namespace
