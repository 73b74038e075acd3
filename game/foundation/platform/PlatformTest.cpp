/*
 * Runs the whole game on scripted input and checks that the rig has the flat or the headset
 * controls, and that FPSMode agrees, while a headset's runtime appears and vanishes and F6 is
 * pressed.
 */
#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/input/TrackedPart.h"
#include "engine/objects/Create.h"
#include "game/foundation/settings/AppSettings.h"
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
        // The rig needs frames to notice a key or a headset before it is looked at.
        game.Run(0.05f);
        std::string on;
        game.Do([&] {
            // Both at once would give "flatheadset" and neither an empty text, so either mistake
            // fails the comparison with one name.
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
    // Without a headset there is nothing to change to, so the key must leave the flat controls on.
    player->Do({.hold = {Key::F6}});
    EXPECT_EQ(Controls(), "flat");

    game.Do([] { input->headset.runtime = "Any"; });
    EXPECT_EQ(Controls(), "headset");
    // With one, the first press leads to the flat screen and the second back.
    for (const char* then : {"flat", "headset"}) {
        player->Do({.hold = {Key::F6}});
        EXPECT_EQ(Controls(), then);
    }
    game.Do([] { input->headset.runtime = ""; });
    EXPECT_EQ(Controls(), "flat");
}

}  // namespace
