/*
 * Checks that scripted key presses on a lone hand come out as the expected actions. Each case
 * starts the game anew, builds a hand with the bindings of the rig's template, holds its keys for
 * a moment and compares what `ActionEar` has gathered. The template's table is thus part of what
 * is tested: a changed row there can change the expected text.
 */
#include "game/interaction/VRInput.h"

#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/objects/Create.h"
#include "game/interaction/Pico_InputForwarder.h"
#include "game/testing/ManagedGame.h"

namespace {

class ActionEar : public Component {
public:
    static void Describe(ClassOf<ActionEar>& it) { it.Method("InputReceived", &ActionEar::InputReceived); }

    // The blank follows each action, so the expected texts end with one too.
    void InputReceived(const std::string& action) { heard += action + " "; }
    std::string heard;
};

struct ButtonCase {
    const char* name;
    Side side;
    std::vector<Key> keys;
    std::string heard;
    std::string controller = "";
    AppSettings::Store store = AppSettings::Store::Steam;
};

TEST(VRInput, TurnsTheButtonsOfEveryControllerIntoActions) {
    const std::string pad = "htc/vive_controller";
    // Keys that go down together are told in the order of `VRInput::OnFrame`, upper button before
    // lower, however a case lists them.
    const ButtonCase cases[] = {
        {"A and B",
         Side::Right,
         {Key::RightLower, Key::RightUpper},
         "TELEPORT TACTICAL TELEPORTReleased TACTICALReleased "},
        {"X and Y",
         Side::Left,
         {Key::LeftLower, Key::LeftUpper},
         "PUSHTALK OPEN_MENU PUSHTALKReleased OPEN_MENUReleased "},
        {"the other hand", Side::Left, {Key::RightTrigger, Key::RightLower}, ""},
        {"top of a pad",
         Side::Right,
         {Key::RightStick, Key::RightStickUp},
         "TELEPORT TELEPORTReleased ",
         pad},
        {"running by a pad opens no menu", Side::Left, {Key::LeftStick, Key::LeftStickUp}, "", pad},
        {"middle of a pad", Side::Left, {Key::LeftStick}, "OPEN_MENU OPEN_MENUReleased ", pad},
        {"two at once, forwarded",
         Side::Right,
         {Key::RightTrigger, Key::RightGrip},
         "ACTION PICKUP_DROP ACTIONReleased PICKUP_DROPReleased ",
         "",
         AppSettings::Store::Pico},
    };
    ManagedGame game;
    for (const ButtonCase& one : cases) {
        game.Start([&](AppSettings& settings) { settings.currentStore = one.store; });
        const auto player = std::make_shared<ScriptedInput>();
        Ref<ActionEar> ear;
        game.With([&](AppSettings& settings) {
            settings.FPSMode = false;
            input->sources = {player};
            // Both sides get the same controller, so a case needs to name only one.
            input->headset.controllers = {one.controller, one.controller};
            const Ref<SceneObject> hand = CreateEmpty("Hand");
            const Ref<VRInput> buttons = hand->Add<VRInput>();
            buttons->controllerHand = one.side;
            buttons->VRActions = Template(one.side == Side::Left ? "Left rig hand" : "Right rig hand")
                                     ->Get<VRInput>()
                                     ->VRActions;
            hand->Add<Pico_InputForwarder>();
            // `VRInput` sends to its own object, so the ear must sit on the hand.
            ear = hand->Add<ActionEar>();
        });
        // Held from 0.05 to 0.15 seconds; the run of 0.3 leaves time for the releases.
        player->Do({.at = 0.05f, .seconds = 0.1f, .hold = one.keys});
        game.Run(0.3f);
        EXPECT_EQ(ear->heard, one.heard) << one.name;
    }
}

}  // namespace
