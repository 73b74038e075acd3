/*
 * Checks that the controls which hints name are those that the input really heeds. In a headset
 * the text of a hint is compared with a table for each kind of controller, then its part is turned
 * into steps of a script, played, and the named hand is asked whether the action is pressed. At a
 * screen the name is turned back into a key, which must hold the action. The last test changes
 * settings and compares texts alone. `Controls::For` is asked inside the player's game, because it
 * answers by that player's settings.
 */
#include "game/player/Controls.h"

#include <gtest/gtest.h>

#include "engine/classes/Enumeration.h"
#include "engine/input/Input.h"
#include "game/interaction/VRInput.h"
#include "game/interaction/VRInteractor.h"
#include "game/testing/Yard.h"

namespace {

using enum Controls::Deed;
using Part = Controls::Control::Part;

/// How a hint writes it: "left A", "right pad-top".
std::string Written(Controls::Deed deed) {
    const Controls::Control control = Controls::For(deed);
    // The side is left out where there is no control: `hand` has Right as its default, and would
    // make "right" out of nothing. Name and icon are joined because one stands in for the other.
    return !control ? "none"
                    : (control.hand == Side::Left ? "left " : "right ") + control.name + control.icon;
}

/// What a person does to it.
std::string Pressed(const Controls::Control& control) {
    const std::string side = control.hand == Side::Left ? "left" : "right";
    // The script writes a stick's side in small letters, as in "stick left", but a button's with a
    // capital, as in "LeftLower".
    const std::string key = "hold " + std::string(control.hand == Side::Left ? "Left" : "Right");
    switch (control.part) {
        case Part::Lower:
            return key + "Lower";
        // The driver of a wand counts its menu button as the upper one.
        case Part::Upper:
        case Part::Menu:
            return key + "Upper";
        case Part::PadTop:
            // The thumb goes to the top before the pad is pressed, so that the press counts for
            // that part.
            return "stick " + side + " 0 0.9 \n " + key + "Stick";
        case Part::PadBottom:
            return "stick " + side + " 0 -0.9 \n " + key + "Stick";
        default:
            // The middle of a pad needs no move of the thumb, which rests at 0 0 between hints.
            return key + "Stick";
    }
}

std::string Released(const Controls::Control& control) {
    const std::string pressed = Pressed(control);
    // The button is the last word of the steps: "stick left 0 0.9 \n hold LeftStick" gives
    // "release LeftStick". Both sticks then go back to the centre, or the next hint would be
    // pressed at the edge of the pad.
    return "release " + pressed.substr(pressed.rfind(' ') + 1) + " \n stick left 0 0 \n stick right 0 0";
}

TEST(Controls, EachHintNamesAButtonOfTheControllerInTheHandWhichDoesWhatItSays) {
    const struct {
        const char *kind, *walk, *handMenu, *fly, *weapons, *map, *gamePage;
    } kinds[] = {
        {"oculus/touch_controller", "left stick", "right A", "right B", "left X", "left Y",
         "left menu-button"},
        {"valve/index_controller", "left stick", "right A", "right B", "left A", "left B", "left pad-middle"},
        {"htc/vive_controller", "left pad", "right pad-bottom", "right pad-top", "left pad-middle",
         "right menu-button", "left menu-button"},
        {"microsoft/motion_controller", "left stick", "right pad-bottom", "right pad-top", "left pad-bottom",
         "left pad-top", "left menu-button"},
        {"khr/simple_controller", "none", "none", "none", "none", "none", "left menu-button"},
    };
    Yard yard;
    for (const auto& one : kinds) {
        SCOPED_TRACE(one.kind);
        yard.player.game.Do([&] { input->headset.controllers = {one.kind, one.kind}; });
        // An empty action means that only the text is compared. The other actions are looked up by
        // name in the hand's own input.
        const std::tuple<Controls::Deed, const char*, const char*> hints[] = {
            {Walk, one.walk, ""},       {HandMenu, one.handMenu, "TACTICAL"},
            {Fly, one.fly, "TELEPORT"}, {Weapons, one.weapons, "OPEN_MENU"},
            {Map, one.map, "PUSHTALK"}, {GamePage, one.gamePage, ""}};
        for (const auto& [deed, written, action] : hints) {
            SCOPED_TRACE(written);
            EXPECT_EQ(yard.player.Ask([&] { return Written(deed); }), written);
            const auto control = yard.player.Ask([&] { return Controls::For(deed); });
            if (!control || !*action)
                continue;
            // The control stays held until the hand has been asked, and is let go only afterwards.
            ASSERT_TRUE(yard.Plays(Pressed(control)));
            EXPECT_TRUE(yard.player.Ask([&] {
                // Only the hand that the hint names is asked, so a right button with the wrong
                // side fails.
                const Ref<VRInteractor> hand =
                    control.hand == Side::Left ? Yard::Rig().LeftHand : Yard::Rig().RightHand;
                return hand->vrInput->ActionPressed(action);
            }));
            ASSERT_TRUE(yard.Plays(Released(control)));
        }
    }
}

/// What stands on a key, or a hint's sign for a button of the mouse.
Key KeyWritten(const std::string& name) {
    // These are written otherwise than their enumerators; a name such as "E" is found by `ValueOf`
    // as it stands.
    const std::map<std::string, Key> others{
        {"Esc", Key::Escape},           {"Shift", Key::LeftShift},        {"Ctrl", Key::LeftControl},
        {"mouse-left", Key::MouseLeft}, {"mouse-right", Key::MouseRight}, {"mouse-middle", Key::MouseMiddle}};
    const auto found = others.find(name);
    return found == others.end() ? ValueOf<Key>(name) : found->second;
}

TEST(Controls, AtAScreenAreTheKeysThatTheGameListensTo) {
    // Deeds may share an action: Jump and Rise both need "Jump", Fly and FireLeft both "Arc". Run
    // is written in full, because inside a test the short name would find the `Run` of gtest's own
    // class.
    const std::pair<Controls::Deed, const char*> deeds[] = {
        {Fire, "Fire"},          {Grip, "Grip"},
        {HandMenu, "Hand menu"}, {Fly, "Arc"},
        {Reload, "Reload"},      {Controls::Deed::Run, "Run"},
        {GamePage, "Menu"},      {ViewFromAbove, "View from above"},
        {Jump, "Jump"},          {Rise, "Jump"},
        {Pulse, "Pulse"},        {FreeHand, "Second hand"},
        {FireLeft, "Arc"},       {Sink, "Sink"}};
    Yard yard(Story::Gear::Mouse);
    yard.player.game.Do([&] {
        for (const auto& [deed, action] : deeds) {
            const Controls::Control control = Controls::For(deed);
            const Key key = KeyWritten(control.name + control.icon);
            input->Set(key, 1);
            EXPECT_TRUE(input->Get(action).isHeld) << action;
            // Let go before the next deed, which could otherwise pass by a key that is still down.
            input->Set(key, 0);
        }
    });
}

TEST(Controls, FollowTheSettings) {
    Yard yard;
    yard.Choose([](AppSettings& settings) {
        settings.preferredReloadMethod = AppSettings::PreferredReloadMethod::Manual;
        settings.mainHand = AppSettings::MainHand::Left;
        settings.swapControlsInLeftHandedMode = settings.joystickTeleport = true;
    });
    // With the left hand as the main one and the controls swapped, fire moves to the left, while
    // walking and the magazines go to the right.
    yard.player.game.Do([] {
        EXPECT_EQ(Written(Fire), "left trigger");
        EXPECT_EQ(Written(Reload), "right B");
        EXPECT_EQ(Written(Fly), "left stick");
        EXPECT_EQ(Written(Walk), "right stick");
        AppSettings::instance->joystickTeleport = false;
        EXPECT_EQ(Written(Fly), "left stick") << "its button works the magazines";
        // Nothing is set up anew: the next call of `For` already answers for the other
        // controllers.
        input->headset.controllers = {"htc/vive_controller", "htc/vive_controller"};
        EXPECT_EQ(Written(Reload), "right pad-middle") << "its top would aim the arc, too";
        // The screen's keys win even while controllers are present.
        AppSettings::instance->FPSMode = true;
        EXPECT_EQ(Controls::For(HandMenu).name, "E");
        AppSettings::instance->FPSMode = false;
    });
}

}  // namespace
