/*
 * Plays the arrival through scripted players: the ship, the walk to the menu, and that it happens
 * just once for whoever was new. The cases that start aboard begin with Docks, which marks the
 * game as played for the first time and loads the menu. LooksFreely and IsGone then ask whether
 * the mouse still looks around without a button and whether the intro scene has been cleared away.
 */
#include "engine/data/Preferences.h"
#include "engine/objects/Find.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/testing/Story.h"
#include "game/tutorials/arrival/IntroManager.h"

namespace {

using Gear = Story::Gear;

/// Comes home from the first battle.
Story::Player& Docks(Story& story, Gear gear) {
    Story::Player& player = story.Add("Ann", gear);
    player.game.Do([] {
        // IntroManager takes this flag as a sign to load the intro, and clears it when it does.
        AppSettings::instance->FirstTimePlaying = true;
        Game::Current()->scenes.Load("MainMenu");
    });
    EXPECT_TRUE(player.Plays("wait 0.2 \n expect distance 2,0,-35.3 < 1"));
    return player;
}

bool LooksFreely() {
    return !ZelvorPlayerController::instance->object.GetBelow<FPSController>(Inactive::Include)->hasUIinFront;
}

bool IsGone() {
    return !IntroManager::instance->loaded && !FindByName("Loader");
}

TEST(Arrival, LeadsFromTheShipToTheMenuOnce) {
    for (const Gear gear : {Gear::Mouse, Gear::Headset}) {
        Story story;
        Story::Player& ann = Docks(story, gear);
        EXPECT_TRUE(ann.Ask(LooksFreely));
        // With a look at everything, until the ship has left.
        ASSERT_TRUE(ann.Plays(R"(
            patience 40
            wait 4
            walk 2,0,-26 1.5
            walk "Training" 3
            wait 35
            expect count "Home ship" is 0
            walk Menu 2
            press "Custom game"
            wait 4)"));
        // EndIntro waits three seconds for the door before it unloads the scene, so the four
        // seconds at the end of the script are needed for this to hold.
        EXPECT_TRUE(ann.Ask(IsGone));
        EXPECT_FALSE(ann.Ask(LooksFreely));
        // The second visit finds neither the flag nor the saved key, so the player starts at the
        // menu itself.
        ann.game.Do([] { Game::Current()->scenes.Load("MainMenu"); });
        ASSERT_TRUE(ann.Plays("wait 0.5 \n expect distance 0,0,0 < 1"));
        EXPECT_TRUE(ann.Ask(IsGone));
    }
}

TEST(Arrival, LetsOneGoStraightPastEverybody) {
    for (const Gear gear : {Gear::Mouse, Gear::Headset}) {
        Story story;
        Story::Player& ann = Docks(story, gear);
        // The mouse is taken to where the panels can be read.
        ASSERT_TRUE(ann.Plays(R"(
            patience 40
            wait 3
            walk Menu 2
            press "Custom game"
            wait 4
            mouse: expect distance 0,0,0 < 0.2)"));
        EXPECT_TRUE(ann.Ask(IsGone));
    }
}

TEST(Arrival, LetsWhoTeleportsOutOfTheShip) {
    Story story;
    Story::Player& ann = Docks(story, Gear::Headset);
    // Set before the walk, which must then reach the menu by teleporting.
    ann.game.Do([] { AppSettings::instance->locomotionType = AppSettings::LocomotionType::Teleport; });
    EXPECT_TRUE(ann.Plays("patience 40 \n wait 4 \n walk Menu 2"));
}

TEST(Arrival, GoesOnWhenAHeadsetComesAndGoes) {
    Story story;
    Story::Player& ann = Docks(story, Gear::Mouse);
    ASSERT_TRUE(ann.Plays(R"(
        patience 40
        wait 3
        wear headset
        wait 1
        walk 2,0,-22 2
        wear nothing
        wait 1)"));
    // The player hasn't come to the menu yet, so taking off the headset must give the free look
    // back to the mouse.
    EXPECT_TRUE(ann.Ask(LooksFreely));
    ASSERT_TRUE(ann.Plays("walk Menu 2 \n press \"Custom game\" \n wait 4"));
    EXPECT_TRUE(ann.Ask(IsGone));
}

TEST(Arrival, IsOnlyForWhoeverWasNewBeforeTheFirstBattle) {
    struct {
        // New and staying, new and leaving before the menu, and not new: just the first two are to
        // arrive by ship.
        bool isNew, leavesGame;
    } const cases[]{{true, false}, {true, true}, {false, false}};
    for (const auto& [isNew, leavesGame] : cases) {
        SCOPED_TRACE(leavesGame);
        Story story;
        Story::Player& ann = story.Add("Ann");
        ann.game.Do([&] {
            if (isNew)
                Game::Current()->preferences.Delete(AppSettings::hasCompledIntroPrefKey);
            Game::Current()->scenes.Load(CoreSceneLoader::RescueIntroScene);
        });
        ASSERT_TRUE(ann.Plays("until health > 0 \n wait 1"));
        ann.game.Do([] { GameControllerBase::instance->SetGameEnded(true); });
        ASSERT_TRUE(ann.Plays("wait 1"));
        if (leavesGame)
            ann.game.Restart();
        // Loads the menu afresh and tells whether the intro came up with it, so a second call
        // stands for a second visit.
        const auto arrivesByShip = [&] {
            ann.game.Do([] { Game::Current()->scenes.Load("MainMenu"); });
            EXPECT_TRUE(ann.Sees([] { return bool(IntroManager::instance); }));
            // Gives OnFirstFrame of the new IntroManager time to load the intro before loaded is
            // read.
            ann.game.Run(0.5f);
            return ann.Ask([] { return IntroManager::instance->loaded; });
        };
        EXPECT_EQ(arrivesByShip(), isNew);
        EXPECT_FALSE(arrivesByShip()) << "it comes once";
    }
}

TEST(Arrival, OpensTheTrainingHallFromTheHangarAtAnyTime) {
    Story story;
    Story::Player& ann = story.Add("Ann", Gear::Headset);
    // Holding on to the stick leads no further than to where one arrives.
    ASSERT_TRUE(ann.Plays(R"(
        wait 1
        walk "Training door/Threshold" 1.4
        stick left 0 1
        until scene is Tutorial
        expect distance 0,0,-17 < 1)"));
}

}  // namespace
