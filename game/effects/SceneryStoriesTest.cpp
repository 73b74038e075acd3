/*
 * Plays short stories in which a player uses keys, sticks and buttons, and looks at what the
 * scenery, screens and cameras make of it. Each story adds one player, with a mouse or a headset,
 * in a named scene. Scripts given to Plays drive the input and wait for things to happen, while
 * Do, Ask and Sees reach into that player's game from the test. Most scripts first wait until the
 * player has health, as the steps after that need someone who is alive.
 */
#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/Shape.h"
#include "game/effects/cameras/SpectatorCameraActor.h"
#include "game/effects/cinematics/SurvivalCinematicController.h"
#include "game/effects/screens/AddressablesVideoLoader.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarVisualStatus.h"
#include "game/player/flat/FPSController.h"
#include "game/testing/Story.h"

namespace {

// The path has to lead to a thing with a Model. Whether a camera looks at it makes no difference.
bool IsDrawn(const char* path) {
    return FindByPath(path)->Get<Model>()->IsOn();
}

// Several cameras may be meant for the window, and the first in the list counts as the one that
// has it. The spectator camera must exist already.
bool SpectatorHasTheWindow() {
    return Camera::AllFor(Camera::Output::Window).front() == SpectatorCameraActor::instance->cameraComponent;
}

// The throat and the flat shape take turns. Both are asked for in the same look, so a moment in
// which they are both on, or both off, is not enough. The step to -18 takes the player to where
// only the shape may be left.
TEST(SceneryStories, AGateIsDeepOnlyForWhoStandsBeforeIt) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "Desert");
    const auto isDeep = [] { return IsDrawn("/WarpGate/Body/Light/Own/Throat"); };
    const auto isShut = [] { return FindByPath("/WarpGate/Body/Light/Own/Depth")->Get<Shape>()->IsOn(); };
    ASSERT_TRUE(ann.Plays("until health > 0"));
    EXPECT_TRUE(ann.Sees([&] { return isDeep() && !isShut(); }, 3));
    ann.game.Do([] { ZelvorPlayerController::instance->MovePlayerToPosition({0, 0, -18}); });
    EXPECT_TRUE(ann.Sees([&] { return !isDeep() && isShut(); }, 1));
}

TEST(SceneryStories, AStagedArmyComesMechLastAndEndsWhenNothingIsLeft) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "gallery/effects");
    ASSERT_TRUE(ann.Plays("until health > 0"));
    // Fifty is far more than what comes: six droids, three drones and the mech are ten.
    ann.game.Do([] { FindFirst<SurvivalCinematicController>()->numberOfUnitsToSpawn = 50; });
    // The droids and drones are counted as soon as the mech is there, so they have to be complete
    // before it. The keys after that must not bring a second mech, and one ship has to be there in
    // the end.
    EXPECT_TRUE(ann.Plays(R"(
        tap P
        until count Mech is 1
        expect count CombatDroid is 6
        expect count Drone is 3
        tap P
        tap O
        tap O
        wait 1
        expect count Mech is 1
        expect count ExtractionShip is 1)"));
}

// The notice takes the place of the loading words, so it isn't enough that it shows: the others
// have to be gone by then.
TEST(SceneryStories, AScreenSaysWhenItsClipCannotBePlayed) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "gallery/effects");
    ASSERT_TRUE(ann.Plays("wait 0.1"));
    ann.game.Do([] { FindFirst<AddressablesVideoLoader>()->ChangeVideo("", {"no such clip"}); });
    EXPECT_TRUE(ann.Plays("until count Words/Notice is 1 \n expect count Words/Loading is 0"));
}

TEST(SceneryStories, EachPressOfAStickTakesOnePictureAndOverwritesNone) {
    // Gives empty pictures of the size that is asked for, since nothing is drawn in a test. It
    // stands before the story and so outlives it, as the screen keeps a pointer to it.
    struct Blank final : GameScreen::Photographer {
        Image Picture(const Camera&, int width, int height) override { return Image(width, height); }
        std::optional<Image> Fetch(const LiveTexture&) override { return {}; }
        bool HasSeen(const Drawn&) const override { return false; }
    } blank;
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "gallery/effects");
    ASSERT_TRUE(ann.Plays("until health > 0"));
    ann.game.Do([&] {
        *gameScreen = {.width = 16, .height = 9, .photographer = &blank};
        AppSettings::instance->ScreenShotsEnabled = true;
        // Names 0 and 2 are taken beforehand by files that are no pictures, which leaves a gap at
        // 1.
        for (const char* name : {"keltars-shoot0.png", "keltars-shoot2.png"})
            Game::Current()->files.Write(name, std::string("old"));
    });
    // The tap should fill 1. The hold lasts much longer than a tap but is still one press, so it
    // should fill 3 and nothing more.
    ASSERT_TRUE(ann.Plays("tap LeftStick \n wait 0.1 \n hold LeftStick \n wait 0.3"));
    ann.game.Do([] {
        for (const int number : {0, 1, 2, 3, 4}) {
            const std::string name = "keltars-shoot" + std::to_string(number) + ".png";
            // 0 to 3 exist, and a 4 would mean that holding the stick went on taking pictures.
            // Only 1 and 3 can be loaded as pictures; if 0 or 2 could, an old file would have been
            // overwritten.
            EXPECT_EQ(Game::Current()->files.Exists(name), number < 4) << name;
            EXPECT_EQ(CoreUtils::LoadTexture(name).has_value(), number % 2 == 1) << name;
        }
    });
}

TEST(SceneryStories, InAHeadsetTheSettingsGiveOnlookersTheWindowAndLeaveTheEyes) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "Desert");
    const auto eyes = [] { return Camera::AllFor(Camera::Output::Headset); };
    ASSERT_TRUE(ann.Plays(R"(
        until health > 0
        wait 1.5
        hand left -0.2,-0.25,0.4 -10,0,0
        tap RightLower
        press "Settings tab"
        press Tabs/Spectator)"));
    // Taken with the menu already open and just before the switch, so that any difference
    // afterwards comes from the switch alone.
    const auto before = ann.Ask(eyes);
    EXPECT_FALSE(ann.Ask(SpectatorHasTheWindow));
    ASSERT_TRUE(ann.Plays("press \"Row 1/Switch\" \n until count Spectator/Numbers is 1"));
    EXPECT_TRUE(ann.Ask(SpectatorHasTheWindow));
    EXPECT_EQ(ann.Ask(eyes), before);

    // From outside, the player's own head has to be seen, while from within it would be in the
    // way. It stays active for both, and only the layers that each camera sees make the
    // difference.
    ASSERT_TRUE(ann.Plays("tap Digit0 \n wait 0.2"));
    ann.game.Do([] {
        const SceneObject& head = ZelvorPlayerController::instance->Looks()->headMeshes.front()->object;
        const auto isSeenBy = [&](const Camera& camera) {
            // Shifts the bit of the head's layer down to the lowest place and looks at that bit
            // alone.
            return bool(camera.SeenLayers() >> head.layer & 1);
        };
        EXPECT_TRUE(head.IsActive());
        EXPECT_TRUE(isSeenBy(*SpectatorCameraActor::instance->cameraComponent));
        EXPECT_FALSE(isSeenBy(*Camera::Main()));
    });
}

TEST(SceneryStories, AtAScreenTheSpectatorTakesTheWindowAndGivesTheHudBack) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "Desert");
    const auto hasHud = [] { return (*FPSController::active)->RtsFpsHud->IsActive(); };
    const auto away = [] {
        return Distance(SpectatorCameraActor::instance->cameraComponent->transform.Position(),
                        Camera::Main()->transform.Position());
    };
    // The first press gives the spectator the window, about 4 from the player's eyes, and hides
    // the HUD.
    ASSERT_TRUE(ann.Plays("until health > 0 \n tap Digit0 \n wait 1"));
    EXPECT_TRUE(ann.Ask(SpectatorHasTheWindow));
    EXPECT_FALSE(ann.Ask(hasHud));
    EXPECT_NEAR(ann.Ask(away), 4, 0.2f);

    // Nothing is drawn here, so a picture would be an error.
    ASSERT_TRUE(ann.Plays("tap K \n tap K \n tap K \n wait 5"));
    // Three presses of K have taken the camera from about 4 away to more than 15. The fourth,
    // below, ends this and takes the window from the spectator.
    EXPECT_GT(ann.Ask(away), 15);
    ASSERT_TRUE(ann.Plays("tap K \n wait 0.1"));
    EXPECT_FALSE(ann.Ask(SpectatorHasTheWindow));
    // Two presses have to cancel each other out, also after K has been used: the window stays with
    // the player, and the HUD is back.
    ASSERT_TRUE(ann.Plays("tap Digit0 \n wait 0.1 \n tap Digit0 \n wait 0.1"));
    EXPECT_FALSE(ann.Ask(SpectatorHasTheWindow));
    EXPECT_TRUE(ann.Ask(hasHud));
}

// The spectator's view is in the window when the match ends, so the button has to be hit as it is
// seen from there and not from the player's eyes. Only a press that arrives leads to the main
// menu.
TEST(SceneryStories, FromBehindTheMouseStillPressesWhatTheWindowShows) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "Desert");
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n tap Digit0 \n wait 1"));
    ann.game.Do([] { GameControllerBase::instance->SetGameEnded(true); });
    EXPECT_TRUE(ann.Plays("press \"Back to the hangar\" \n until scene is MainMenu"));
}

}  // namespace
