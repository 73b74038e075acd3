/*
 * Runs whole stations against `TestRuntime`, a headset made of plain data, and compares what the
 * game sends it with what the game holds. A test writes head, hands and buttons into the runtime,
 * steps the station, then reads back the frames, quads, vibrations and faults that the runtime has
 * noted. The runtime is one object shared by the whole program, so it is reset before a station is
 * made and once more at the end. The game's own state is read and changed inside `game.Do`.
 */
#include "game/Station.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <set>

#include "engine/content/Scenes.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/headset/testing/TestRuntime.h"
#include "engine/input/GameWindow.h"
#include "engine/input/ScriptedInput.h"
#include "engine/objects/Find.h"
#include "engine/physics/RigidBody.h"
#include "engine/scenery/Drawn.h"
#include "engine/scenery/GameScreen.h"
#include "game/Classes.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/menu/MainMenuController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/scripted/Script.h"
#include "game/testing/YardRun.h"

namespace {

/// The whole game in a headset that only tests have. Neither of them finds a fault with the other.
class StationInHeadset : public testing::Test {
protected:
    // Runs while the station is still alive, since members are destroyed after it. The runtime
    // outlives the test, so it is reset here for the next one.
    void TearDown() override {
        EXPECT_THAT(headset.faults, testing::IsEmpty());
        EXPECT_EQ(station.game.log.Count(LogLevel::Error), 0);
        headset = {};
    }

    // Keeps the order that the station asks for. The time is given by hand, so that results don't
    // depend on how fast the computer is.
    void Step(float seconds) {
        station.AwaitFrame();
        station.Step(seconds);
    }

    // The order of these members matters: the runtime must be chosen and reset before the
    // station's constructor looks for a headset, and the folder must exist before the station gets
    // its path and outlive it.
    TestRuntime& headset = PutOn();
    const TemporaryFolder data;
    Station station{
        {.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}, 64, 48};

private:
    // OpenXR finds its runtime through this variable, and `true` replaces one that is already set.
    // The assignment resets the shared runtime and gives back a reference to that same object, not
    // to a copy.
    static TestRuntime& PutOn() {
        setenv("XR_RUNTIME_JSON", TEST_RUNTIME, true);
        return TestRuntime::Get() = {};
    }
};

TEST_F(StationInHeadset, ShowsTheMainMenuInAHeadsetForAHundredFrames) {
    station.game.Do([&] { station.game.scenes.Load("MainMenu"); });

    std::set<float> handPlaces;
    // The limit of 200 ends the loop if the runtime never gets its frames; then the count of 100
    // below fails instead of the test hanging.
    for (int frame = 0; frame < 200 && headset.shownFrames < 100; ++frame) {
        // The window changes its size while the headset goes on showing frames. That the game took
        // notice is checked by the width of 333 below.
        if (frame == 50)
            station.game.Do([] { (*gameWindow)->Resize(333, 201); });
        Step(1 / 90.0f);
        station.game.Do([&] {
            // A set keeps different values only, so a hand that stays where it is would add a
            // single distance, however many frames pass.
            handPlaces.insert(
                ZelvorPlayerController::instance->rightHandAnchor->transform.Position().Length());
        });
    }

    EXPECT_EQ(headset.shownFrames, 100);
    EXPECT_GT(handPlaces.size(), 50u);
    const std::vector<std::uint8_t>&left = headset.seen[0].pixels, &right = headset.seen[1].pixels;
    EXPECT_GT(std::set(left.begin(), left.end()).size(), 100u) << "a picture has many shades";
    // The eyes stand apart, so equal pictures would mean that both got the same one.
    EXPECT_NE(left, right);
    station.game.Do([] { EXPECT_EQ(gameScreen->width, 333); });
    station.game.Do([] { EXPECT_FALSE(AppSettings::instance->FPSMode); });
}

TEST_F(StationInHeadset, LeavesTheLoadingScreenToTheHeadsetWhichKeepsItInOnePlace) {
    constexpr float Frame = 0.1f;
    station.game.Do([&] { station.game.scenes.Load("MainMenu"); });
    for (int frame = 0; frame < 6; ++frame)
        Step(Frame);
    station.game.Do([] {
        // The player stands away from the origin and is turned, so that quads placed by the game's
        // world instead of the real room would miss the places expected below.
        ZelvorPlayerController::instance->transform.SetPlace({1, 0, 2}, Quaternion::Euler(0, 70, 0));
        CoreSceneLoader::instance->LoadSceneLoader("gallery/start");
    });

    std::vector<TestRuntime::Quad> quads;
    std::set<std::string> coveredScenes;
    // Goes on until the loading screen is gone, collecting which scenes were active behind it.
    // Frames without quads are passed over.
    for (bool isVisible = true; isVisible;) {
        Step(Frame);
        station.game.Do([&] { isVisible = LoadingCompositorManager::instance->IsVisible(); });
        if (headset.quads.empty())
            continue;
        coveredScenes.insert(station.game.scenes.Active().Name());
        ASSERT_EQ(headset.quads.size(), 7u) << "six sides and the text";
        // The first quads seen are the measure: in later frames the text must be at exactly the
        // same position, whichever scene is active by then.
        if (quads.empty())
            quads = headset.quads;
        EXPECT_EQ(headset.quads.back().position, quads.back().position);
    }
    // The set is sorted by character code, where capitals come before small letters, hence this
    // order.
    EXPECT_THAT(coveredScenes, testing::ElementsAre("MainMenu", "SceneLoader", "gallery/start"));
    EXPECT_THAT(headset.quads, testing::IsEmpty());

    ASSERT_FALSE(quads.empty());
    const TestRuntime::Quad& text = quads.back();
    EXPECT_TRUE(text.isInRoom && text.isSeeThrough);
    // In OpenXR, ahead is negative z: the text hangs two metres ahead, and its front points back
    // at the player.
    EXPECT_NEAR(text.position[2], -2, 0.01f);
    EXPECT_NEAR(text.front[2], 1, 0.01f);
    EXPECT_NEAR(text.width, 1.7f, 0.01f);
    const std::vector<std::uint8_t>& pixels = text.picture.pixels;
    // Four bytes make a pixel, the fourth being its opacity, so this is the opacity of the very
    // first pixel.
    EXPECT_EQ(pixels[3], 0) << "the cut corner is clear";
    int letters = 0;
    // Counts pixels that are bright and fully opaque. There must be enough for a text, but under a
    // fifth of the picture: 400,000 bytes would be 100,000 pixels, and the limit 20,000.
    for (std::size_t i = 0; i < pixels.size(); i += 4)
        letters += pixels[i] > 200 && pixels[i + 3] == 255;
    EXPECT_THAT(letters, testing::AllOf(testing::Gt(1000), testing::Lt(pixels.size() / 4 / 5)));
}

TEST_F(StationInHeadset, LetsAHeadsetsControllersTakeAThingAndWalkAwayWithIt) {
    const auto run = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame)
            Step(1 / 30.0f);
    };
    // A reference to the pointer itself, taken before the scene is loaded, so that later uses find
    // the controller of the loaded scene.
    const auto& rig = ZelvorPlayerController::instance;
    station.game.Do([&] { station.game.scenes.Load("gallery/hands"); });
    run(10);
    Ref<SceneObject> cube;
    station.game.Do([&] {
        AppSettings::instance->VibrationActive = true;
        rig->LoadHapticsConfiguration();
        cube = FindByName("Cube");
        // Without this the cube would fall out of the hand's reach before the hand closes.
        cube->Get<RigidBody>()->useGravity = false;
        cube->transform.SetPosition(rig->rightHandAnchor->transform.Position());
    });
    run(6);
    // One vibration in six frames: touching is felt once, not again in each frame.
    EXPECT_THAT(headset.vibrations, testing::SizeIs(1)) << "the hand feels that it is there";

    // Hand 1 is the right one: it grips while its stick turns the player, and the left stick
    // walks. All of it is held for 15 frames, half a second.
    headset.hands[1] = {.values = {{"squeeze/value", 1.0f}}, .stickX = 1};
    headset.hands[0].stickY = 1;
    run(15);
    station.game.Do([&] {
        // The stick was held all the time, yet the player has turned by a single step of 45
        // degrees.
        EXPECT_NEAR(rig->transform.Rotation().ToEuler().y, 45, 0.1f);
        EXPECT_GT(rig->transform.Position().Length(), 2.5f);
        EXPECT_LT(Distance(cube->transform.Position(), rig->rightHandAnchor->transform.Position()), 0.02f);
    });
}

TEST_F(StationInHeadset, LooksAheadAgainWhenTheHeadsetIsToldToWithoutMovingAnybody) {
    const auto run = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame)
            Step(1 / 30.0f);
    };
    // Where the player stands and where they look, both in the game's world.
    struct Sight {
        Vector3 feet, gaze;
    };
    const auto see = [&] {
        Sight sight;
        station.game.Do([&] {
            const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
            sight = {RigTravel::Feet(rig), rig.centerEyeAnchor->transform.Forward().Flat()};
        });
        return sight;
    };
    const auto turnHead = [&](float degrees) {
        const Quaternion turn = Quaternion::Euler(0, degrees, 0);
        // The game's z points ahead and OpenXR's points back. Mirroring z flips the signs of x and
        // y in a rotation: for 40 degrees y is 0.34 in the game and -0.34 here.
        headset.head.orientation = {-turn.x, -turn.y, turn.z, turn.w};
    };
    turnHead(40);
    station.game.Do([&] { station.game.scenes.Load("MainMenu"); });
    run(20);
    // The direction faced after loading, with the head already turned by 40 degrees, is what each
    // centring has to bring back.
    const Vector3 ahead = see().gaze;
    // From 40 to 130 degrees is a turn of 90. Once 130 counts as ahead, going to -60 is a turn of
    // 190, which is an angle of 170. Both exceed the 80 asked for below.
    for (const float degrees : {130.0f, -60.0f}) {
        SCOPED_TRACE(degrees);
        turnHead(degrees);
        // The head moves sideways as well, so that a centring which shifted the player along with
        // the view would show in the feet.
        headset.head.position = {0.4f, 1.7f, degrees / 200};
        run(2);
        const Sight before = see();
        EXPECT_GT(Angle(before.gaze, ahead), 80);
        headset.wantsCentre = true;
        run(4);
        EXPECT_LT(Angle(see().gaze, ahead), 1);
        EXPECT_LT(Distance(see().feet, before.feet), 0.01f);
    }
}

TEST(Station, FindsAHeadsetThatCameLaterOnceItIsAskedForAndSaysWhatToDoBefore) {
    setenv("XR_RUNTIME_JSON", TEST_RUNTIME, true);
    TestRuntime& headset = TestRuntime::Get() = {};
    // Has to be set before the station is made, so that its constructor finds no headset.
    headset.isThere = false;
    const TemporaryFolder data;
    Station station{
        {.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}, 64, 48};
    const auto run = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            station.AwaitFrame();
            station.Step(1 / 30.0f);
        }
    };
    const auto keys = std::make_shared<ScriptedInput>();
    station.game.Do([&] { input->sources.push_back(keys); });
    const auto press = [&] {
        // Half a second passes after each press, so that the change is complete when a test looks.
        keys->Do({.hold = {Key::F6}});
        run(15);
    };
    const auto isFlat = [&] {
        bool isFlat = false;
        station.game.Do([&] { isFlat = AppSettings::instance->FPSMode; });
        return isFlat;
    };
    station.game.Do([&] { station.game.scenes.Load("MainMenu"); });
    run(10);
    press();
    EXPECT_TRUE(isFlat());
    station.game.Do([] { EXPECT_TRUE(MainMenuController::instance->genericPanel->object.IsActive()); });
    headset.isThere = true;
    // That the headset is there now changes nothing by itself; the next press does.
    run(10);
    EXPECT_TRUE(isFlat());
    press();
    EXPECT_FALSE(isFlat());
    EXPECT_GT(headset.shownFrames, 5);
    press();
    EXPECT_TRUE(isFlat()) << "the key goes on changing between them";
    EXPECT_THAT(headset.faults, testing::IsEmpty());
    // This test has no fixture to reset the shared runtime after it.
    headset = {};
}

/// Gives the headset's controllers the keys and places that a scripted body has.
void LeadControllers(const Input& by, TestRuntime& headset) {
    for (const Side side : {Side::Left, Side::Right}) {
        // Takes the left hand's key and reads its counterpart on the side in question.
        const auto value = [&](Key left) { return by.Get(KeyOn(side, left)).value; };
        const auto& [isTracked, place, turn, speed, spin] = by.Hand(side);
        // The comparison gives 0 for left and 1 for right. The upper button is called y on the
        // left controller and b on the right. Place, turn and speed have their z mirrored, as
        // OpenXR expects.
        headset.hands[side == Side::Right] = {
            .values = {{"trigger/value", value(Key::LeftTrigger)},
                       {"squeeze/value", value(Key::LeftGrip)},
                       {side == Side::Left ? "y/click" : "b/click", value(Key::LeftUpper)}},
            .stickX = by.Stick(side).x,
            .stickY = by.Stick(side).y,
            .pose = {{{place.x, place.y, -place.z},
                      {-turn.x, -turn.y, turn.z, turn.w},
                      {speed.x, speed.y, -speed.z}}}};
    }
}

TEST_F(StationInHeadset, LetsAHeadsetDoAllThatTheYardOffers) {
    headset.kind = "oculus/touch_controller";
    Ref<ScriptedPlayer> player;
    station.game.Do([&] {
        player = ScriptedPlayer::Seat(ScriptedPlayer::Gear::Headset);
        // The station must not read the scripted body directly, or the test would pass without the
        // headset's controllers.
        std::erase(input->sources, player->body);
        station.game.scenes.Load("gallery/hands");
        for (const Ref<Drawn>& drawn : FindAll<Drawn>())
            drawn->SetEnabled(false);
    });
    // The player's body moves in an empty game; the real one learns of it only through the headset.
    const TemporaryFolder otherData;
    Game room({.contentFolder = CONTENT_FOLDER, .dataFolder = otherData.Path()});
    room.Do([&] { input->sources = {player->body}; });
    const auto play = [&](const std::string& script) {
        station.game.Do([&] { player->Perform(Script(script, "The script").PlayedBy(*player)); });
        // The order matters: the body moves first, the controllers then take over its new state,
        // and the station sees it in the same round. Both games get the same 0.05 seconds, so
        // their clocks stay together.
        while (player->IsBusy()) {
            room.Step(1 / 20.0f);
            room.Do([&] { LeadControllers(*input, headset); });
            Step(1 / 20.0f);
        }
        return player->Failure();
    };
    ASSERT_EQ(play("wait 0.7"), "");
    station.game.Do([] { YardRun::ChooseMainHand(Side::Right); });
    // A script that fails ends the test at its stage, whereas a stage without the wanted outcome
    // is noted and the next one still runs.
    for (const YardRun::Stage& stage : YardRun::Stages(Side::Right)) {
        ASSERT_EQ(play(stage.script), "") << stage.what;
        station.game.Do([&] { EXPECT_TRUE(stage.hasWorked()) << stage.what; });
    }
}

}  // namespace
