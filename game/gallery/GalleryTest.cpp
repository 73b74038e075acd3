/*
 * Plays through the gallery's scenes in whole games and checks what has come of it. Some tests
 * load a scene and step or run the game themselves, others let a player follow a written script.
 * Whatever touches the objects of a game is done inside its Do or Ask, so values are carried out
 * through captured variables or returned.
 */
#include <gtest/gtest.h>

#include "engine/animation/Skeleton.h"
#include "engine/content/Content.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/network/Network.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Text.h"
#include "engine/sound/Sounds.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/gallery/Depot.h"
#include "game/gallery/Porter.h"
#include "game/gallery/battle/Skirmish.h"
#include "game/testing/StartedGame.h"
#include "game/testing/Story.h"
#include "game/units/TalvecAISystem.h"

namespace {

/// Where everything stands, exactly.
std::string StateOf(TestGame& game) {
    std::string state;
    game.Do([&] {
        for (const Scene* scene : game.Get().scenes.All())
            for (const Ref<SceneObject>& object : scene->Roots()) {
                const Vector3 at = object->transform.Position();
                char text[200];
                // The format %a writes a float exactly, in hexadecimal. Rounded decimals could
                // hide a small drift between the games.
                std::snprintf(text, sizeof(text), "%s %a %a %a\n", object->Path().c_str(), at.x, at.y, at.z);
                state += text;
            }
    });
    return state;
}

TEST(Gallery, TheGroundRunsTheSameInThreeGamesAtOnce) {
    WholeGame games[3];
    for (WholeGame& game : games)
        game.Do([&] { game.Get().scenes.Load("gallery/ground"); });
    // The games take their 5400 steps in turns, so state that leaks from one into another can show
    // up as a difference in the end.
    for (int frame = 0; frame < 60 * 90; ++frame)
        for (WholeGame& game : games)
            game.Step();
    games[0].Do([] {
        // Two flights bring eight crates, and three porters need no more than a minute for them.
        EXPECT_GE(FindFirst<Depot>()->Received(), 6);
        EXPECT_EQ(FindAll<Porter>().size(), 3u);
    });
    EXPECT_EQ(StateOf(games[0]), StateOf(games[1]));
    EXPECT_EQ(StateOf(games[0]), StateOf(games[2]));
}

TEST(Gallery, TheArmyMeetsOneKindAloneWhichTheNestBreedsToo) {
    WholeGame game;
    game.Do([&] { game.Get().scenes.Load("gallery/battle"); });
    game.Step();
    int births = 0;
    game.Do([] { FindFirst<Skirmish>()->choice->SetIndex(1); });
    for (int frame = 0; frame < 15 * 90; ++frame) {
        game.Step();
        // The nest is looked up only after the battle has run for a while, and births before that
        // aren't counted.
        if (frame == 90)
            game.Do([&] { FindFirst<AlienSpawner>()->GaveBirth.Listen([&] { ++births; }); });
    }
    EXPECT_GT(births, 0);
    game.Do([] {
        std::set<std::string> aliens;
        for (const Ref<TalvecAISystem>& unit : FindAll<TalvecAISystem>())
            if (unit->teamId == ZelvorActor::AlienTeam)
                aliens.insert(unit->AIName);
        // The set drops duplicates, so this asks for at least one alien and for no other name
        // among them.
        EXPECT_EQ(aliens, std::set<std::string>{"Bug"});
    });
}

TEST(Gallery, InTheWorkshopAPuppetDoesWhatItsPlayerDoes) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "gallery/workshop");
    ASSERT_TRUE(ann.Plays("wait 2 \n press Bodies/Next \n head 0,1.2,0 \n wait 0.5"));
    // Finds the body anew at each call and gives the height of one of its parts at that moment.
    const auto heightOf = [&](const char* part) {
        return ann.Ask([&] {
            const Ref<Skeleton> body = FindByPath("/Puppet/Android/Body")->Get<Skeleton>();
            return body->Position(body->Find(part)).y;
        });
    };
    const float crouched = heightOf("Head");
    ASSERT_TRUE(ann.Plays("head 0,1.7,0 \n hand right 0.3,0.4,0.3 \n wait 0.5"));
    // The player's head rises by 0.5, from 1.2 to 1.7. Asking for 0.3 leaves room for a puppet
    // that doesn't follow to the full.
    EXPECT_GT(heightOf("Head"), crouched + 0.3f);
    EXPECT_GT(heightOf("Hand.R"), heightOf("Head"));
    EXPECT_FALSE(ann.Ask([] { return FindByPath("/Puppet/Soldier")->IsActiveSelf(); }));

    ASSERT_TRUE(ann.Plays("press \"Write a sign\" \n type \"Left wing\" \n tap Enter \n wait 0.1"));
    EXPECT_EQ(ann.Ask([] { return FindByPath("/Sign/Plate/Words")->Get<Text>()->Get(); }), "Left wing");
}

TEST(Gallery, EverySceneIsACardAwayFromTheStartAndLeadsBack) {
    StartedGame game;
    game.Start();
    game.Do([] { CoreSceneLoader::instance->LoadSceneLoader("gallery/start"); });
    ASSERT_TRUE(game.ArrivesIn("gallery/start"));
    const auto player = std::make_shared<ScriptedInput>();
    std::vector<std::string> cards;
    game.Do([&] {
        input->sources = {player};
        // Names are kept instead of the objects, because each press below leaves the scene that
        // the cards belong to.
        for (const Ref<SceneObject>& card : FindByName("Cards")->Children())
            cards.push_back(card->Name());
    });

    // No card has to lead to the start itself, so it counts as seen from the beginning.
    std::set<std::string> seen{"gallery/start"};
    for (const std::string& card : cards) {
        game.Press(card);
        seen.insert(game.Get().scenes.Active().Name());
        player->Do({.hold = {Key::Escape}});
        // The next card can only be pressed at the start, so the test ends here if the way back
        // fails.
        ASSERT_TRUE(game.ArrivesIn("gallery/start")) << card;
    }
    // This holds in both directions: a gallery scene without a card fails, and so does a card that
    // leads out of the gallery.
    for (const auto& [scene, file] : game.Get().content.Scenes())
        EXPECT_EQ(seen.contains(scene), scene.starts_with("gallery/")) << scene;
    game.Press("Back");
    EXPECT_TRUE(game.ArrivesIn("MainMenu"));
}

// The first distance proves that the player has really left, without which the second would mean
// little.
TEST(Gallery, EscapeBringsWhoHasStrolledAwayFromItsStartBack) {
    Story story;
    EXPECT_TRUE(story.Add("Ann", Story::Gear::Mouse, "gallery/start").Plays(R"(
        wait 1
        hold S
        wait 1
        release S
        expect distance "Start screen" > 5
        tap Escape
        wait 0.2
        expect distance "Start screen" < 3)"));
}

// The counts are checked before and after the press, so a helper that had acted too early would be
// noticed.
TEST(Gallery, TheLittleHelpersDoWhatTheirSignsSay) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "gallery/helpers");
    ann.game.Do([] { network->PlayOffline(); });
    EXPECT_TRUE(ann.Plays(R"(
        wait 1
        expect count First/Shown is 1
        expect count First/Early is 0
        expect count First/Late is 0
        press "Call them all"
        expect count First/Early is 1
        expect count First/Late is 1
        press "Change places"
        expect count "Builds/Left droid" is 0
        expect count "Builds/Right droid" is 1

        walk Order 1.3
        aim Twin
        tap G
        walk 0,0,0
        tap G
        wait 1
        expect distance "Other twin" < 3
        press "Put back"
        wait 0.5
        expect distance "Other twin" > 4

        press "Open the depot"
        wait 2.5
        walk -4,0,-1.4 0.3
        walk -6.2,0,-1.4 0.5

        hold MouseMiddle
        until count First/Early is 0
    )"));
}

// The red flag is fetched at z = 16 and carried to z = -15.5. Both ways run along x = 8 and turn
// to the middle only at the ends.
TEST(Gallery, AVisitorBringsTheRivalsFlagHome) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, "gallery/flags");
    ann.game.Do([] { network->PlayOffline(); });
    EXPECT_TRUE(ann.Plays(R"(
        walk 8,0,-12
        walk 8,0,12
        walk 0,0,16 0.5
        expect shown "Red flag captured"
        walk 8,0,12
        walk 8,0,-12
        walk 0,0,-15.5 0.5
        until shown "The blue team got a point"
    )"));
}

TEST(Gallery, ThePanelsFitTheirTexts) {
    StartedGame game;
    game.Do([&] { game.Get().scenes.Load("gallery/panels"); });
    for (const char* page : {"Controls", "Hand menu", "Main menu", "Display", "Languages"}) {
        game.Press(page);
        // Comparing with an empty text lets a failure print what didn't fit.
        EXPECT_EQ(game.Misfits(), "");
    }
}

TEST(Gallery, TheMixerIsLeftAsItWasFound) {
    StartedGame game;
    const auto lowPass = [&] {
        float hertz = 0;
        game.Do([&] { hertz = sounds->mixer.Get("LowPassMusic").value(); });
        return hertz;
    };
    // Read before the sound scene is loaded, as the measure for both comparisons below.
    const float open = lowPass();
    game.Do([&] { game.Get().scenes.Load("gallery/sound"); });
    game.Press("Muffle");
    EXPECT_LT(lowPass(), open);
    // Loading another scene ends the one with the knob, whose OnDisabled writes the found value
    // back. Nothing is recalculated, so the floats may be compared exactly.
    game.Do([&] { game.Get().scenes.Load("gallery/ground"); });
    EXPECT_EQ(lowPass(), open);
}

}  // namespace
