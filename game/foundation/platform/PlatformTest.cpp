#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/input/TrackedPart.h"
#include "engine/objects/Create.h"
#include "game/foundation/platform/EnableByPlatform.h"
#include "game/foundation/platform/PicoCallbacks.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"
#include "game/testing/WholeGame.h"

namespace {

class Platform : public testing::Test {
protected:
    void SetUp() override {
        game.Do([&] {
            input->sources = {player};
            Create(*Template("Managers"));
        });
    }
    /// Which controls the rig has after a frame or two.
    std::string Controls() {
        game.Run(0.05f);
        std::string on;
        game.Do([&] {
            on += rig->FindChild("Flat controls")->IsActive() ? "flat" : "";
            on += rig->FindChild("Floor/Head")->Get<TrackedPart>()->IsOn() ? "headset" : "";
            EXPECT_EQ(AppSettings::instance->FPSMode, on == "flat");
        });
        return on;
    }

    WholeGame game;
    std::shared_ptr<ScriptedInput> player = std::make_shared<ScriptedInput>();
    Ref<SceneObject> rig;
};

TEST_F(Platform, TheRigFollowsTheHeadsetAndF6) {
    game.Do([&] { rig = Create(*Template("Player rig")); });
    EXPECT_EQ(Controls(), "flat");
    player->Do({.hold = {Key::F6}});
    EXPECT_EQ(Controls(), "flat");

    game.Do([] { input->headset.runtime = "Any"; });
    EXPECT_EQ(Controls(), "headset");
    for (const char* then : {"flat", "headset"}) {
        player->Do({.hold = {Key::F6}});
        EXPECT_EQ(Controls(), then);
    }
    game.Do([] { input->headset.runtime = ""; });
    EXPECT_EQ(Controls(), "flat");
}

TEST_F(Platform, ObjectsSwitchByDeviceAndPlayers) {
    using Device = AppSettings::DeviceType;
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

TEST_F(Platform, AnAccountNamesThePlayerOnlyWithAWholeReply) {
    game.Do([&] {
        const Ref<SceneObject> account = CreateEmpty("Account");
        account->Add<PicoCallbacks>();
        account->Send("UserInfoCallback",
                      R"({"ret_code": "0000", "data": {"username": "Rook", "openid": 17}})");
        account->Send("UserInfoCallback", R"({"data": {"username": "Other", "openid": 18}})");
        account->Send("UserInfoCallback", R"({"ret_code": "1", "data": {"username": "Other"}})");
        EXPECT_EQ(CoreUser::instance->GetNickName(), "Rook");
        EXPECT_EQ(CoreUser::instance->CurrentUser.Id, "17");
    });
    EXPECT_EQ(game.TakeErrors().size(), 1u);
}

}  // namespace
