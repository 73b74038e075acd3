/*
 * Tests scripts first as text, by the errors that reading them gives and by the help, and then as
 * play, in a Story whose players run them. Plays runs a script to its end and returns a result
 * that holds the failure's message; Begins lets one start so that the test can look while it is
 * under way. Between scripts the tests reach into a player's game with Do and Ask, to prepare a
 * scene or to read what came of it.
 */
#include "game/scripted/Script.h"

#include <gmock/gmock.h>

#include "engine/objects/Create.h"
#include "engine/paths/Obstacle.h"
#include "engine/physics/BoxCollider.h"
#include "engine/testing/ErrorOf.h"
#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/TestMatch.h"
#include "game/scripted/Facts.h"
#include "game/scripted/Senses.h"

using testing::AllOf;
using testing::HasSubstr;

// Only constructs the scripts, so there is no player and no gear. The "headset:" case shows that a
// line is checked no matter who would do it.
TEST(Script, NamesTheLineThatIsNoStep) {
    const std::pair<const char*, const char*> cases[] = {
        {"jump", "no step \"jump\""},          {"press Join a game", "quotes"},
        {"tap Trigger", "no key \"Trigger\""}, {"wait soon", "\"soon\" is no number"},
        {"until helth > 0", "no fact"},        {"until health > much", "needs a number"},
        {"print count", "count THING"},        {"headset: hand left 1,2", "three numbers"},
    };
    // Comment, empty line and "wait 1" come first, so the bad line is the fourth; this holds only
    // if lines without a step are counted too.
    for (const auto& [line, problem] : cases)
        EXPECT_THAT(ErrorOf([&] { Script("# a comment\n\nwait 1\n" + std::string(line), "a.txt"); }),
                    AllOf(HasSubstr("a.txt, line 4"), HasSubstr(problem)));
}

// Each form must begin a line of steps.txt after four spaces; an explanation may follow it.
// Trimmed takes off the space that Forms leaves behind a step without words.
TEST(Script, HasEveryStepAndFactInItsHelp) {
    std::ifstream file(CONTENT_FOLDER "/scripts/steps.txt");
    const std::string help(std::istreambuf_iterator<char>(file), {});
    for (const std::vector<std::string>& forms : {Script::Forms(), FactQuestion::Forms()})
        for (const std::string& form : forms)
            EXPECT_NE(help.find("\n    " + std::string(Trimmed(form))), help.npos)
                << "steps.txt lacks " << form;
}

TEST(Script, FailsAtTheStepThatCantBeDone) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    const std::pair<const char*, const char*> cases[] = {
        {"press Surrender", "No panel shows a control \"Surrender\""},
        {"walk Moon", "Nothing that is there now is called \"Moon\""},
        {"aim ~0,0,-5", "could not be aimed at"},
        {"until scene is Desert", "After 0.5 s, scene is MainMenu"},
        {"expect experience >= 1", "But experience is 0"},
        {"reach ~0,1,0", "headset"},
    };
    for (const auto& [line, problem] : cases)
        EXPECT_THAT(ann.Plays("patience 0.5 \n" + std::string(line)).message(),
                    AllOf(HasSubstr("line 2"), HasSubstr(problem)));
}

TEST(Script, TellsThatTheHandMenuKeepsAMouseFromTurning) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Plays("menu"));
    // The menu was opened by a script of its own and is still open for both of these.
    for (const char* step : {"look ~0,0,-5", "walk ~0,0,-5"})
        EXPECT_THAT(ann.Plays("patience 0.5 \n" + std::string(step)).message(),
                    HasSubstr("The hand menu is open"));
}

TEST(ScriptedPlayer, GlidesAHandWithItsSpeed) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("hand right 0,0,0"));
    // Goes 1 m and turns 90 degrees in 0.5 s, which makes 2 m/s and 180 degrees a second. After
    // 0.25 s it is halfway, at 0.5 m; the 0.05 m allowed there are 25 ms of the way, as the script
    // lets a frame pass before its first step.
    ann.Begins("hand right 0,0,1 0,90,0 0.5");
    story.peers.Run(0.25f);
    const TrackedPose hand = ann.Ask([] { return input->Hand(Side::Right); });
    EXPECT_NEAR(hand.position.z, 0.5f, 0.05f);
    EXPECT_NEAR(hand.velocity.z, 2, 0.01f);
    EXPECT_NEAR(hand.spin.y, 180, 5);
}

TEST(ScriptedPlayer, PressesTheKeyThatAHintShowsInAnyLanguage) {
    using enum Controls::Deed;
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays("wait 0.5"));
    const std::pair<Controls::Deed, Key> cases[] = {{ViewFromAbove, Key::F},   {Jump, Key::Space},
                                                    {Run, Key::LeftShift},     {Sink, Key::LeftControl},
                                                    {Scope, Key::MouseMiddle}, {GamePage, Key::Escape}};
    // Eleven languages with six deeds make 66 rounds. Counting down leaves language 0 set at the
    // end.
    for (int language = 10; language >= 0; --language)
        for (const auto& [deed, key] : cases) {
            const auto hold = [&, deed = deed](bool on) {
                ann.game.Do([&] {
                    LocalizationManager::instance->SetLanguage(language);
                    // Hold is given the deed's control and not the key; the key to expect stands
                    // only in the table above.
                    ann.scripted->Hold(Controls::For(deed), on);
                });
                story.peers.Run(0.1f);
            };
            hold(true);
            EXPECT_TRUE(ann.Ask([key = key] { return input->Get(key).isHeld; }))
                << NameOf(key) << " " << language;
            // Lets go before the next round, so that no key still held can pass for a new press.
            hold(false);
        }
}

TEST(ScriptedPlayer, FindsItsWayIntoARoomWithEitherGear) {
    Story story;
    Story::Player& ann = story.Host("Ann", Story::Gear::Headset);
    Story::Player& bob = story.Join("Bob", "Ann", Story::Gear::Mouse);
    // "expect" doesn't wait, so both must be in the room by the time Host and Join return.
    EXPECT_TRUE(ann.Plays("expect players is 2 \n expect master"));
    EXPECT_TRUE(bob.Plays("walk ~3,0,-4 0.5"));
}

TEST(ScriptedPlayer, FindsItsWayBackFromWhereverItHasMashed) {
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        Story story;
        Story::Player& ann = story.Add("Ann", gear);
        // Patience is raised only after the six seconds of mashing, for the way back.
        EXPECT_TRUE(ann.Plays("mash 6 2 \n patience 60 \n leave"));
    }
}

TEST(ScriptedPlayer, WalksAroundTheEndOfAWall) {
    Story story;
    Story::Player& ann = InDesert(story);
    ann.game.Do([] {
        // Centred 2 m further along z, the wall reaches 6 m to either side. Past an end, a goal 4
        // m away is about 12.6 m of walking, twice the root of 6² + 2². Collider and obstacle
        // share the size, so that what blocks the body and what the paths know agree.
        const Vector3 size{12, 3, 0.2f};
        const Ref<SceneObject> wall = CreateEmpty("Wall", {.position = Senses::Feet() + Vector3{0, 1, 2}});
        wall->Add<BoxCollider>()->SetSize(size);
        const Ref<Obstacle> obstacle = wall->Add<Obstacle>();
        obstacle->size = size;
    });
    EXPECT_TRUE(ann.Plays("wait 1 \n patience 8 \n walk ~0,0,4 0.5"));
}

TEST(ScriptedPlayer, CommandsAWholeMatchWithEitherGear) {
    for (const std::string gear : {"nothing", "headset"}) {
        SCOPED_TRACE(gear);
        Story story;
        Story::Player& ann = InDesert(story);
        // The single wave is in place before Start is pressed, while the minerals are given once
        // the game is in progress.
        ann.game.Do([] { TheDirector().waves = {WaveOfRunners(8, 2)}; });
        ASSERT_TRUE(ann.Plays("wear " + gear + "\n wait 1 \n press Start \n until state is GameInProgress"));
        ann.game.Do([] { TheHub().purse.minerals = 700; });
        // The counts are looked at only after the commander's step has ended, since steps are
        // awaited in turn.
        EXPECT_TRUE(ann.Plays(
            "play commander 0.6 \n expect count MineralExtractor >= 1 \n expect count Turret >= 1"));
        EXPECT_TRUE(ann.Ask([] { return TheHub().LastGameWon; }));
    }
}
