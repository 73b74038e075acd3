/*
 * Runs the spare scripts in a game and checks what they leave behind: which objects can be found,
 * whether the window is closed, what is still saved and where things stand. The smaller tests take
 * turns between `Do`, which changes or checks the world, and `Step`, which lets the scripts' frame
 * methods run. The test of the reset needs a started game with a real level, and counts in seconds
 * instead.
 */
#include <gmock/gmock.h>

#include "engine/content/Scenes.h"
#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Camera.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/interaction/VRInput.h"
#include "game/spares/scripts/DemoReseter.h"
#include "game/spares/scripts/Exit.h"
#include "game/spares/scripts/FollowWithOffset.h"
#include "game/spares/scripts/HealthBar.h"
#include "game/spares/scripts/MoveCylinder.h"
#include "game/spares/scripts/QuitGame.h"
#include "game/testing/StartedGame.h"

namespace {

// Allows for the rounding that rotations bring, and prints the vector it got.
MATCHER_P(IsAt, place, "") {
    *result_listener << arg.x << ", " << arg.y << ", " << arg.z;
    return (arg - place).Length() < 1e-3f;
}

TEST(SpareScripts, ObjectsHideThemselvesAtOnceOrInTheirFirstFrame) {
    // The scene names its components, so their classes must be known to the game.
    TestGame game(AllClasses());
    game.Write("scenes/a.json",
               R"({"objects": [{"name": "At once", "components": {"DeactivateThisOnAwake": {}}},
                                               {"name": "Later", "components": {"disableOnStart": {}}}]})");
    game.Do([] {
        Game::Current()->scenes.Load("a");
        // Loading has already run `OnCreated` but not yet `OnFirstFrame`, and a search by name
        // passes over hidden objects.
        EXPECT_FALSE(FindByName("At once"));
        EXPECT_TRUE(FindByName("Later"));
    });
    game.Step();
    game.Do([] { EXPECT_FALSE(FindByName("Later")); });
}

TEST(SpareScripts, AnEscapeThatWasHeldBeforeEndsTheGameOnlyByExit) {
    const auto window = std::make_shared<GameWindow>("Test", 64, 64);
    const auto player = std::make_shared<ScriptedInput>();
    TestGame game;
    game.Do([&] {
        *gameWindow = window;
        input->sources = {player};
    });
    player->Do({.seconds = 1, .hold = {Key::Escape}});
    // Uses up the moment of the press while no script is there to see it. Without this step
    // `QuitGame` would still find the key newly down.
    game.Step();
    game.Do([] { CreateEmpty("Quit")->Add<QuitGame>(); });
    game.Step();
    EXPECT_FALSE(window->IsClosed());
    // The key is still held from the same press, which is enough for `Exit`.
    game.Do([] { CreateEmpty("Exit")->Add<Exit>(); });
    game.Step();
    EXPECT_TRUE(window->IsClosed());
}

TEST(SpareScripts, HoldingThePadStartsTheLevelAnewAndForgetsThePlayerOnlyForMakers) {
    const auto player = std::make_shared<ScriptedInput>();
    StartedGame game;
    game.Start();
    game.Do([&] {
        input->sources = {player};
        Saved::Write("totalMinerals", 5);
        CoreSceneLoader::instance->LoadSceneLoader("Desert");
    });
    ASSERT_TRUE(game.ArrivesIn("Desert"));

    // The round without `DebugMode` must come first, as the other deletes the saved minerals that
    // this one has to find.
    for (const bool isDebug : {false, true}) {
        Ref<SceneObject> hand;
        game.Do([&] {
            AppSettings::instance->DebugMode = isDebug;
            hand = CreateEmpty("Hand");
            hand->Add<VRInput>();
            hand->Add<DemoReseter>();
        });
        // The first hold lasts from 0.2 to 5.0 seconds, which is 0.2 too short, and must count for
        // nothing. The second begins at 5.2 and falls due at 10.2, so the hand is still there
        // after 10 seconds and has gone with the old level after 13.
        player->Do({.at = 0.2f, .seconds = 4.8f, .hold = {Key::RightStick}});
        player->Do({.at = 5.2f, .seconds = 5.3f, .hold = {Key::RightStick}});
        game.Pass(10);
        EXPECT_TRUE(hand);
        game.Pass(3);
        EXPECT_FALSE(hand);
        EXPECT_TRUE(game.ArrivesIn("Desert"));
        EXPECT_EQ(game.Holds([] { return Saved::Has("totalMinerals"); }), !isDebug);
    }
}

TEST(SpareScripts, AFollowerStandsBeforeItsTargetOrAtIt) {
    TestGame game;
    Ref<FollowWithOffset> follower;
    game.Do([&] {
        follower = CreateEmpty("Follower")->Add<FollowWithOffset>();
        follower->target =
            CreateEmpty("Target", {.position = Vector3{0, 5, 0}, .rotation = Quaternion::Euler({0, 90, 0})});
        // Both switches are on, to show that looking at the target wins over copying its rotation.
        follower->followRotation = follower->followYRotation = true;
        follower->followDistance = 4;
        follower->offSet = {1, 3, 0};
    });
    game.Step();
    game.Do([&] {
        // Turned by 90 degrees, the target faces along x: 4 before it gives x = 4, and the height
        // is 5 - 3 = 2. The offset's x plays no part.
        EXPECT_THAT(follower->transform.Position(), IsAt(Vector3{4, 2, 0}));
        follower->followPosition = true;
    });
    game.Step();
    game.Do([&] {
        EXPECT_THAT(follower->transform.Position(), IsAt(Vector3{1, 8, 0}));
        // The look was taken from (4, 2, 0) towards (0, 5, 0), which is (-4, 3, 0) / 5, before
        // `followPosition` moved the follower.
        EXPECT_THAT(follower->transform.Forward(), IsAt(Vector3{-0.8f, 0.6f, 0}));
    });
}

TEST(SpareScripts, PropsGoBackAndBarsFaceTheViewer) {
    TestGame game;
    Ref<SceneObject> cart, prop;
    game.Do([&] {
        cart = CreateEmpty("Cart");
        prop = CreateEmpty("Prop", {.parent = cart, .position = Vector3{1, 0, 0}});
        prop->Add<MoveCylinder>();
    });
    // Lets `MoveCylinder` note where the prop starts; a reset before this would have nothing to go
    // back to.
    game.Step();
    game.Do([&] {
        prop->transform.SetPosition({9, 9, 9});
        cart->transform.SetRotation(Quaternion::Euler({0, 180, 0}));
        prop->Send("Reset");
        // The place is kept relative to the cart, so (1, 0, 0) lands at (-1, 0, 0) after the half
        // turn. The rotation is kept in the world, so the prop faces along z as before.
        EXPECT_THAT(prop->transform.Position(), IsAt(Vector3{-1, 0, 0}));
        EXPECT_THAT(prop->transform.Forward(), IsAt(Vector3{0, 0, 1}));

        CreateEmpty("Eye", {.position = Vector3{-1, 3, -4}})->Add<Camera>();
        prop->Add<HealthBar>()->AlignCamera();
        // From the eye to the prop it is (0, -3, 4), with a length of 5. Crossed with the camera's
        // right, (1, 0, 0), that gives (0, 4, 3) / 5 as up.
        EXPECT_THAT(prop->transform.Forward(), IsAt(Vector3{0, -0.6f, 0.8f}));
        EXPECT_THAT(prop->transform.Up(), IsAt(Vector3{0, 0.8f, 0.6f}));
    });
}

}  // namespace
