/*
 * Plays journeys between scenes and checks where players end up and what the loading screen shows
 * on the way. Tests with one player change the game inside StartedGame::Do and then let time pass
 * with calls such as Step, Pass or ArrivesIn. The last group runs a master and a guest side by
 * side in one room through TestPeers. Arriving means that the scene is active and the loading
 * screen has faded out.
 */
#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/panels/Group.h"
#include "engine/panels/Picture.h"
#include "engine/scenery/Camera.h"
#include "engine/time/Clock.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/match/GameControllerBase.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/multiplayer/sessions/GameStartLoader.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/testing/StartedGame.h"
#include "game/tutorials/TipGeneratorController.h"
#include "game/world/WorldBuilder.h"
#include "game/world/loading/LoadingWatchdog.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The tests look for this text on the screen, so it must match what the player reads there.
constexpr const char* Failure = "The level could not be loaded.";

/// Notes the scenes that the current game comes to.
void Record(std::vector<std::string>& road) {
    // The listener keeps a reference, so the list has to outlive the game. That is why tests
    // declare it first.
    Game::Current()->scenes.Loaded.Listen(
        [&road](const Scene& scene, SceneMode) { road.push_back(scene.Name()); });
}

bool StandsIn(const std::string& scene) {
    return Game::Current()->scenes.Active().Name() == scene &&
           !LoadingCompositorManager::instance->IsVisible();
}

TEST(Travel, OnlyWhoIsAskedForTermsAndHasNeverPlayedGoesOnToTheFirstBattle) {
    for (const bool hasPlayed : {false, true}) {
        std::vector<std::string> road;
        StartedGame game;
        game.Do([&] {
            if (hasPlayed)
                Saved::Write(PreferenceKeys::hasCompledIntroPrefKey, true);
            Record(road);
            Game::Current()->scenes.Load("SceneLoader");
            // Found right after Load, so the scene's objects must exist by the time that call
            // returns.
            FindFirst<GameStartLoader>()->loadRescueIntro = true;
        });
        ASSERT_TRUE(game.ArrivesIn("MainMenu"));
        // The first entry is the load above. The second is the journey to the menu, which goes
        // through the same scene.
        EXPECT_THAT(road, ElementsAre("SceneLoader", "SceneLoader", "MainMenu"));
        EXPECT_TRUE(game.Holds([] { return network->Room().IsMaster() && !network->Client().IsOnline(); }));
        // Stands in for the player who finishes the settings panel. The panel may be inactive,
        // hence the wider search.
        game.Do([] { FindFirst<DefaultSettingsPanel>(Inactive::Include)->onSettingsCompleted.Raise(); });
        if (hasPlayed)
            EXPECT_TRUE(game.Holds([] { return StandsIn("MainMenu"); }));
        else
            EXPECT_TRUE(game.ArrivesIn(CoreSceneLoader::RescueIntroScene));
    }
}

TEST(Travel, ASceneThatIsMissingLeadsToTheMenuWithAMessage) {
    // The way back to the menu has to work with a connection and without one.
    for (const bool isInRoom : {true, false}) {
        StartedGame game;
        game.Start();
        game.Do([&] {
            if (!isInRoom)
                network->Disconnect();
            // With the game's clock stopped, the journey can succeed only if it doesn't wait for
            // game time. The checkpoint is set to 2 so that its return to 0 can be seen below.
            Game::Current()->clock.scale = 0;
            *GameControllerBase::checkpoint = 2;
            CoreSceneLoader::instance->LoadSceneLoader("Nowhere");
        });
        ASSERT_TRUE(game.ArrivesIn("MainMenu"));
        // Exactly one error is expected, and it has to name the scene.
        EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("Nowhere")));
        EXPECT_TRUE(game.Shows(Failure));

        game.Do([] {
            EXPECT_EQ(*GameControllerBase::checkpoint, 0);
            // The message belongs to the journey that failed; an ordinary one to the same menu
            // must not show it again.
            CoreSceneLoader::instance->LoadMainMenu();
        });
        ASSERT_TRUE(game.ArrivesIn("MainMenu"));
        EXPECT_FALSE(game.Shows(Failure));
    }
}

TEST(Travel, TheSurvivalTutorialGivesBackWhatItTook) {
    StartedGame game;
    game.Start();
    game.Do([] {
        // Sets up what the tutorial leaves behind: debug mode on and three menus off.
        CoreSceneLoader::instance->object.Add<PlaceRules>()->isFirstVisit = true;
        AppSettings& settings = *AppSettings::instance;
        settings.DebugMode = true;
        settings.contextualMenuEnabled = settings.weaponsMenuEnabled =
            settings.contextualBasicStructuresEnabled = false;

        CoreSceneLoader::instance->LoadMainMenu();
        // Checked before any frame has passed, so LoadMainMenu itself has to put these back, not
        // the arrival in the menu.
        EXPECT_FALSE(network->Client().IsConnected());
        EXPECT_FALSE(settings.DebugMode);
        EXPECT_EQ(settings.GameMode, AppSettings::GameNetWorkModeTypes::MultiPlayer);
        EXPECT_TRUE(settings.contextualMenuEnabled && settings.weaponsMenuEnabled &&
                    settings.contextualBasicStructuresEnabled);
    });
    EXPECT_TRUE(game.ArrivesIn("MainMenu"));
}

TEST(LoadingScreen, StaysWhenItIsShownAgainWhileItFades) {
    StartedGame game;
    game.Start();
    game.Do([] { CoreSceneLoader::instance->ShowLoadingScreen(); });
    game.Pass(1);
    game.Do([] {
        // Both calls come without a frame between them, so the second finds the cover still at 1.
        CoreSceneLoader::instance->HideLoadingScreen();
        CoreSceneLoader::instance->ShowLoadingScreen();
    });
    // Hiding takes 0.1 seconds of waiting and 0.5 of fading, so within this second a screen that
    // had kept on hiding would be gone.
    game.Pass(1);
    game.Do([] {
        const auto layers = LoadingCompositorManager::instance->object.GetAllBelow<Group>();
        // In a window the five sides around the player are off and don't count.
        EXPECT_EQ(layers.size(), 2u);
        for (const Ref<Group>& layer : layers)
            EXPECT_EQ(layer->Alpha(), 1);
    });
}

TEST(LoadingScreen, InAHeadsetComesUpAheadAndThenStandsStill) {
    StartedGame game;
    game.Do([] {
        Game::Current()->scenes.Load("SceneLoader");
        // Holds the game in this scene, so the loading screen stays up during the steps below.
        FindFirst<GameStartLoader>()->timeDelay = 10;
        input->headset.isShowing = true;
    });
    const auto panelAfterTurning = [&](float yaw) {
        game.Do([&] {
            TrackedPose head = input->Pose(BodyPart::Head);
            head.isTracked = true;
            head.position = {0, 1.7f, 0};
            head.rotation = Quaternion::Euler(0, yaw, 0);
            input->SetPose(BodyPart::Head, head);
        });
        // The late frame in this step places the screen. The first one comes after the head was
        // turned, so that heading is the one kept.
        game.Step();
        Vector3 place;
        game.Do([&] {
            place = LoadingCompositorManager::instance->textLayer->transform.Position() -
                    FindFirst<Camera>()->transform.Position();
        });
        return place;
    };
    // A yaw of 90 degrees turns ahead from z to x, so the panel is 2 metres along x and 0.2 below
    // the eyes.
    EXPECT_LT(Distance(panelAfterTurning(90), {2, -0.2f, 0}), 0.001f);
    // Ahead is now along negative z, but the panel has to stay where it first came up.
    EXPECT_LT(Distance(panelAfterTurning(180), {2, -0.2f, 0}), 0.001f);
    // The side ahead and the five around it, which are switched on for a headset.
    game.Do(
        [] { EXPECT_EQ(LoadingCompositorManager::instance->cubemapLayer->GetAllBelow<Group>().size(), 6u); });
}

TEST(LoadingScreen, ShowsThePlanetOfTheJourney) {
    StartedGame game;
    game.Start();
    const auto skyOnTheWay = [&](const char* from, const char* to) {
        std::shared_ptr<const Image> shown;
        game.Do([&] {
            // The scene is loaded and the target set by hand, so no journey starts and the
            // screen's state depends on these two names alone.
            game.Get().scenes.Load(from);
            *CoreSceneLoader::LoadSceneName = to;
            SceneObject& layer = *LoadingCompositorManager::instance->cubemapLayer;
            // LoadingSky chooses its pictures when it is enabled, so the layer is switched off and
            // on to make it choose again.
            layer.SetActive(false);
            layer.SetActive(true);
            shown = layer.FindChild("Front")->Get<Picture>()->GetImage();
        });
        return shown;
    };
    const auto titan = skyOnTheWay("MainMenu", "MainMenu"), boreal = skyOnTheWay("MainMenu", "SnowHill");
    EXPECT_NE(titan, boreal);
    const auto stars = skyOnTheWay("MainMenu", "Derelict");
    EXPECT_NE(stars, titan);
    EXPECT_NE(stars, boreal);
    // The menu has no planet, so the way back shows that of the level being left, which Icefield
    // shares with SnowHill.
    EXPECT_EQ(skyOnTheWay("Icefield", "MainMenu"), boreal);
    // A built level has no fixed planet; it depends on the map that the room names.
    game.Do([] { MapProperties({.uid = "GAL00006-0000-4000-8000-000000000001"}); });
    EXPECT_EQ(skyOnTheWay("MainMenu", BuiltLevel), boreal);
    game.Do([] { MapProperties({.uid = "a map that is not here yet"}); });
    // For an unknown map the sky must not fall back on Icefield, although the player comes from
    // there.
    EXPECT_EQ(skyOnTheWay("Icefield", BuiltLevel), stars);
}

TEST(LoadingScreen, NamesThePlaceAhead) {
    StartedGame game;
    game.Start();
    game.Do([] {
        const Ref<TipGeneratorController> panel = FindFirst<TipGeneratorController>(Inactive::Include);
        for (const auto& [scene, name] : {std::pair{"SnowCaves", "Frozen Caves"}, {"MainMenu", "Hangar"}}) {
            *CoreSceneLoader::LoadSceneName = scene;
            // In the second round the panel is active already, so the name has to change without
            // the panel being switched on again.
            LoadingCompositorManager::instance->ShowLoadingScreen();
            EXPECT_TRUE(panel->loadingText->Get().ends_with(name)) << panel->loadingText->Get();
        }
    });
}

TEST(LoadingScreen, GivesTipsForTheModeOnly) {
    StartedGame game;
    game.Start();
    game.Do([] {
        const Ref<TipGeneratorController> tips = FindFirst<TipGeneratorController>(Inactive::Include);
        const auto given = [&](GameType mode) {
            AppSettings::instance->gameType = mode;
            std::set<std::string> texts;
            // Enough draws to meet practically every tip: with 20 equally likely ones, a given tip
            // would be missed with a chance of 0.95 to the power of 300, about 2 in 10 million.
            for (int i = 0; i < 300; ++i) {
                tips->GenerateTip();
                texts.insert(tips->tipText->Get());
            }
            return texts;
        };
        tips->GenerateTip();
        EXPECT_FALSE(tips->tipText->object.IsActiveSelf()) << "They have not played yet.";
        // The first point marks a player who has played, from which time tips are given.
        AppSettings::instance->totalExpPoints = 1;
        const std::string nests = LocalizationManager::GetText("Tip5");
        const std::set<std::string> alone = given(GameType::DeathMatch), hunt = given(GameType::Conquer);
        EXPECT_FALSE(alone.contains(nests));
        EXPECT_TRUE(hunt.contains(nests));
        EXPECT_FALSE(hunt.contains(LocalizationManager::GetText("Tip11")))
            << "There is no teammate to revive.";
        // Both sets are sorted, as this comparison requires. The count below keeps it from passing
        // with next to no tips.
        EXPECT_TRUE(std::ranges::includes(hunt, alone));
        EXPECT_GT(alone.size(), 5u);
    });
}

/// On the way to a level that leaves the loading screen up, as those do that are built from a map.
class Watchdog : public testing::Test {
protected:
    void SetOut(bool hasBuilder) {
        game.Start();
        game.Do([&] {
            // Listens before the journey starts, so the flag is set as soon as the level is
            // loaded. The choice is captured by value, since the listener outlives this call.
            game.Get().scenes.Loaded.Listen([hasBuilder](const Scene& scene, SceneMode) {
                if (scene.Name() != "Desert")
                    return;
                CoreSceneLoader::instance->CompositorVisibleOnStart = true;
                if (hasBuilder)
                    CoreSceneLoader::instance->object.Add<WorldBuilder>();
            });
            CoreSceneLoader::instance->LoadScene("Desert");
        });
    }
    /// Seconds from now.
    int Wait() {
        int seconds = 0;
        // Four steps of a quarter second make one counted second. The limit of 200 ends a test in
        // which loading would go on for good.
        for (; game.IsLoading() && seconds < 200; ++seconds)
            for (int i = 0; i < 4; ++i)
                game.Step(0.25f);
        return seconds;
    }

    StartedGame game;
};

TEST_F(Watchdog, LetsThePlayerIntoALevelThatForgotTheScreen) {
    SetOut(false);
    EXPECT_NEAR(Wait(), 31, 1);
    EXPECT_TRUE(game.ArrivesIn("Desert"));
}

TEST_F(Watchdog, WaitsForAWorldThatIsStillBeingBuilt) {
    SetOut(true);
    // Twice as long as a level without a builder is given, and the screen still has to be up.
    for (int i = 0; i < 60; ++i)
        game.Step(1);
    game.Do([] { WorldBuilder::instance->worldLoaded = true; });
    // After the world is reported as loaded, some 17 seconds more pass: 60 + 17 = 77.
    EXPECT_NEAR(60 + Wait(), 77, 2);
    EXPECT_TRUE(game.ArrivesIn("Desert"));
}

TEST_F(Watchdog, GivesUpAfterAHundredSecondsWhateverHappensMeanwhile) {
    SetOut(true);
    for (int i = 0; i < 90; ++i) {
        game.Step(1);
        game.Do([] {
            // Neither a stopped clock nor repeated calls may begin the wait anew.
            // ShowLoadingScreen keeps its first time as long as the screen is shown.
            Game::Current()->clock.scale = 0;
            CoreSceneLoader::instance->ShowLoadingScreen();
        });
    }
    // The 90 seconds above count too, so only about the rest of the longest wait may be left.
    EXPECT_NEAR(90 + Wait(), LoadingWatchdog::LongestWait, 1);
    EXPECT_TRUE(game.ArrivesIn("MainMenu"));
    EXPECT_TRUE(game.Shows(Failure));
}

TEST_F(Watchdog, FetchesAPlayerWhoIsStuckBetweenScenes) {
    game.Start();
    game.Do([] {
        CoreSceneLoader::instance->LoadSyncScene("SceneLoader");
        // Far longer than Wait goes on, so the loader itself can't be what ends the journey.
        FindFirst<GameStartLoader>()->timeDelay = 1000;
    });
    game.Step();
    EXPECT_NEAR(Wait(), 31, 1);
    EXPECT_TRUE(game.ArrivesIn("MainMenu"));
    EXPECT_TRUE(game.Shows(Failure));
}

class TravelInARoom : public testing::Test {
protected:
    TravelInARoom() {
        master.Do([] { network->LoadScene("Desert"); });
        Settle();
    }
    void Settle() {
        // Lets a journey that was just asked for begin. Without it, both could still be standing
        // in the old Desert and pass at once.
        peers.Run(0.3f);
        for (TestGame* game : {&master, &guest})
            EXPECT_TRUE(peers.RunUntil(*game, [] { return StandsIn("Desert"); }, 5));
    }

    // Declared before the peers, so it is destroyed after the games whose listeners refer to it.
    std::vector<std::string> road;
    TestPeers peers{AllClasses(), CONTENT_FOLDER};
    TestGame& master = peers.AddInRoom("Ann");
    TestGame& guest = peers.AddInRoom("Ben");
};

TEST_F(TravelInARoom, WhoIsNotTheMasterChangesNobodysView) {
    guest.Do([&] {
        Record(road);
        *GameControllerBase::checkpoint = 2;
        CoreSceneLoader::instance->LoadSceneLoader("MainMenu");
        CoreSceneLoader::instance->ReloadCurrentLevel();
        CoreSceneLoader::instance->ResetLevel();
        // As a changed game might.
        network->Client().CallOthers(CoreSceneLoader::instance->object.Get<NetworkView>()->id,
                                     "ShowLoadingScreen", {});
    });
    // Looks every tenth of a second for 1.5 seconds, so that even a short appearance of the
    // loading screen is noticed.
    for (int i = 0; i < 15; ++i) {
        peers.Run(0.1f);
        for (TestGame* game : {&master, &guest})
            game->Do([] { ASSERT_TRUE(StandsIn("Desert")); });
    }
    EXPECT_THAT(road, ElementsAre());
    // A reset by the master would have set this to 0, so the 2 shows that the guest's call did
    // nothing.
    guest.Do([] { EXPECT_EQ(*GameControllerBase::checkpoint, 2); });
}

TEST_F(TravelInARoom, TheMasterRestartsTheLevelForAllAndWithThreeThroughTheSceneBetween) {
    guest.Do([&] {
        Record(road);
        *GameControllerBase::checkpoint = 2;
        // Gives the restart something to clear on the guest's side: an ended game, a checkpoint
        // and a property of the player.
        AppSettings::instance->gameState = GameState::GameEnded;
        network->Client().SetMyProperties({{"CViewId", 7}});
    });
    master.Do([] {
        if (!GameControllerBase::instance)
            CoreSceneLoader::instance->object.Add<GameControllerBase>();
        CoreSceneLoader::instance->ResetLevel();
        CoreSceneLoader::instance->ReloadCurrentLevel();
    });
    // Long enough for the guest to hear of the restart, but short enough to find the loading
    // screen still up.
    peers.Run(0.3f);
    guest.Do([] {
        EXPECT_TRUE(LoadingCompositorManager::instance->IsVisible());
        EXPECT_EQ(*GameControllerBase::checkpoint, 0);
        EXPECT_EQ(AppSettings::instance->gameState, GameState::WaitingToStart);
        EXPECT_FALSE(network->Room().Me().properties.contains("CViewId"));
        EXPECT_TRUE(*CoreSceneLoader::ReloadingLevel);
    });
    Settle();
    // Two players go straight to the level. The list is emptied here, so that the next check sees
    // only the second restart.
    EXPECT_THAT(std::exchange(road, {}), ElementsAre("Desert"));

    // A third player changes the way: the same call now leads through the loader scene first.
    peers.AddInRoom("Cy");
    master.Do([] { CoreSceneLoader::instance->ReloadCurrentLevel(); });
    Settle();
    EXPECT_THAT(road, ElementsAre("SceneLoader", "Desert"));
}

}  // namespace
