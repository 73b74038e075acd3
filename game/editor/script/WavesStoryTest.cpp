/*
 * Writes waves on the pages of the map editor and of the custom waves, and checks that the match
 * plays just those. The tests of WaveWriting run once with a mouse and once with a headset; the
 * others use one way of playing. Lists of waves are turned into JSON, so that two of them can be
 * compared, sorted and printed as text. Most of the setup is done directly in the game, and the
 * steps under test are scripts for the player.
 */
#include <gmock/gmock.h>

#include "engine/content/Templates.h"
#include "engine/data/Records.h"
#include "engine/objects/Find.h"
#include "engine/panels/Press.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/script/CustomWaveCreatorController.h"
#include "game/editor/script/WaveDifficulties.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/TestMatch.h"
#include "game/match/modes/StageConfig.h"
#include "game/match/waves/CustomWaves.h"
#include "game/menu/CustomWavesPage.h"
#include "game/testing/Overflow.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

namespace {

using Difficulty = AppSettings::Difficulty;

// A line that begins with a kind of gear is for that gear only, so one script serves both. The
// text begins and ends with a line break and can be put between other commands as it is.
const std::string OpenHandMenu = R"(
    mouse: tap E
    headset: hand left -0.12,-0.25,0.38 -30,20,0
    headset: tap RightLower
    wait 0.5
    )";

// The parameter is the gear with which Ann plays.
class WaveWriting : public testing::TestWithParam<Story::Gear> {
protected:
    Story story;
    Story::Player& ann = story.Add("Ann", GetParam());

    // Stores a new map and opens its waves in the editor. Written difficulties mean that the
    // automatic ones are off, hence the negation.
    void Edit(GameType mode, bool areDifficultiesWritten) {
        ann.game.Do([&] {
            MapRecords::World map = NewMap(mode, "Valley", "Desert");
            map.autoDifficulties = !areDifficultiesWritten;
            PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
            EditOwnMap(map.UID);
        });
        ASSERT_TRUE(ann.Plays("until scene is WorldEditor \n until health > 0 \n wait 0.5" + OpenHandMenu +
                              "press Places/Waves \n wait 0.3"));
    }
};

// Names the runs after their gear, so that a failure tells which one it was.
INSTANTIATE_TEST_SUITE_P(By, WaveWriting, testing::Values(Story::Gear::Mouse, Story::Gear::Headset),
                         [](const auto& info) { return std::string(NameOf(info.param)); });

// Writes different waves for two stages and two difficulties, then plays the map at both and
// expects to find each list where it belongs.
TEST_P(WaveWriting, GivesEachStageAndDifficultyOfAMapItsOwnWhichTheMatchPlays) {
    Edit(GameType::Survival, true);
    const std::string before = ann.Ask([] { return MapRecords::World::ToJSON(MapDraft::instance->Map()); });
    ASSERT_TRUE(ann.Plays(R"(
        press "Buttons/Stage 2"
        press Battle/Difficulty right
        press "Buttons/Stage 1"
        press Battle/Difficulty left
        press Wave/Units
        wait 0.3)"));
    EXPECT_EQ(ann.Ask([] { return MapRecords::World::ToJSON(MapDraft::instance->Map()); }), before)
        << "looking changes nothing";

    // In stage 1 the second wave goes and a new one comes. Pressing Arack puts it into that wave
    // and pressing BugModel2AI takes that kind out. Stage 2 gets a second boss in its first wave.
    // Then the difficulty goes one to the right, and the templates fill the lists of Hard only.
    ASSERT_TRUE(ann.Plays(R"(
        press "Waves/Wave 2"
        press Wave/Delete
        press Numbers/New
        press Enemies/Arack
        press Enemies/BugModel2AI
        press "How many/Enemies" right
        press "How strong/Health" right
        press Where/Way right
        press "Buttons/Stage 2"
        press "Waves/Wave 1"
        press Enemies/Reaver
        press "How many/Bosses" right
        press Battle/Difficulty right
        press Templates/Endless
        press "Buttons/Stage 1"
        press Templates/Easy
        wait 0.3)"));
    std::vector<std::string> normal, hard;
    ann.game.Do([&] {
        const std::vector<MapRecords::WorldStage>& stages = MapDraft::instance->Map().stages;
        const std::vector<Wave>& first = stages[0].Waves.waves;
        // Stops here if the number is wrong, since the lines below use the third wave.
        ASSERT_EQ(first.size(), 3u);
        EXPECT_EQ(first[1].name, "Leapers") << "the second one is gone";
        EXPECT_EQ(first[2].enemyTypes, std::vector<std::string>{"Arack"});
        EXPECT_EQ(first[2].enemiesToSpawn, 6);
        // One step to the right is five percent. 5 divided by 100 gives the same float as the
        // literal, so an exact comparison will do.
        EXPECT_EQ(first[2].hpBonus, 0.05f);
        EXPECT_EQ(first[2].mainAttackRatio, -1);
        EXPECT_EQ(stages[1].Waves.waves[0].bossesToSpawn, 2);
        // The template went to the other difficulty; the main list of this stage still has its
        // boss wave.
        EXPECT_EQ(stages[1].OtherDifficulties.at(0).waves.size(), 28u);
        // Asks the map what it would play in each stage, to compare with the match later.
        for (const MapRecords::WorldStage& stage : stages) {
            const auto played = [&](Difficulty difficulty) {
                return ToJson(MapDraft::instance->Map().WavesOf(stage, difficulty).waves);
            };
            normal.push_back(played(Difficulty::Normal));
            hard.push_back(played(Difficulty::Hard));
        }
    });
    // If both were the same, the checks in the match could not tell the difficulties apart.
    EXPECT_NE(normal, hard);

    // Inactive stages are included, as not each stage needs to be active at once. They may be
    // found in another order than on the map, so both sides are sorted before they are compared.
    const auto wavesOfStages = [] {
        std::vector<std::string> waves;
        for (const Ref<StageConfig>& stage : FindAll<StageConfig>(Inactive::Include))
            waves.push_back(ToJson(stage->GetWavesByDifficulty()));
        std::ranges::sort(waves);
        return waves;
    };
    std::ranges::sort(normal);
    std::ranges::sort(hard);
    ASSERT_TRUE(ann.Plays("press Head/Play \n until scene is WorldBuilder \n until health > 0"));
    ASSERT_TRUE(ann.Sees([] { return WorldBuilder::instance->worldLoaded; }));
    EXPECT_EQ(ann.Ask(wavesOfStages), normal);
    // The difficulty is changed in the match itself, before it starts; the same stages must then
    // give the other lists.
    ASSERT_TRUE(ann.Plays(R"(
        mouse: tap Escape
        headset: hand left -0.12,-0.25,0.38 -30,20,0
        headset: tap LeftMenu
        press Match/Difficulty right
        until shown Hard
        wait 0.3
        press Start
        until state is GameInProgress
        wait 1)"));
    EXPECT_EQ(ann.Ask(wavesOfStages), hard);
    // The sorted lists no longer tell which stage is which, so it is enough that the director has
    // one of them.
    ann.game.Do([&] { EXPECT_TRUE(Contains(hard, ToJson(TheDirector().waves))); });
}

// Follows custom waves from being locked, through saving and playing, to a new start of the game.
TEST_P(WaveWriting, OfPlayersWhoHaveWonALevelAtHardIsPlayedThereAndKept) {
    const std::string toCustom =
        "press \"Custom game\" \n press Difficulty/Choice left \n "
        "press Difficulty/Choice left \n wait 0.2 \n";
    ASSERT_TRUE(ann.Plays(toCustom + "expect shown \"Win it on Hard first\""));
    // The level is won directly instead of being played. That there are no waves yet is checked
    // too, so that those found later must come from this test.
    ann.game.Do([] {
        EXPECT_FALSE(FindControl("Right/Play")->IsUsable());
        AppSettings::instance->SetLevelCompleted("Outpost", "Hard");
        EXPECT_FALSE(ReadCustomWaves("Desert"));
    });
    // The page is left and opened again, now that the level counts as won.
    ASSERT_TRUE(ann.Plays(R"(
        press Places/Home
        press "Custom game"
        press "Custom waves"
        press Templates/Easy
        press "Waves/Wave 1"
        press Head/Tools/Delete
        press Head/Tools/Units
        press Enemies/Mech
        press Right/Save
        until shown "Your waves are saved."
        press OK)"));
    // The number after saving by hand, to see below that one more wave was kept.
    std::size_t saved = 0;
    std::string written;
    ann.game.Do([&] {
        ASSERT_TRUE(ReadCustomWaves("Desert"));
        saved = ReadCustomWaves("Desert")->waves.size();
    });
    // Adds a wave and goes back without pressing Save.
    ASSERT_TRUE(ann.Plays("press Numbers/New \n press Right/Back \n wait 0.3"));
    ann.game.Do([&] {
        EXPECT_EQ(ReadCustomWaves("Desert")->waves.size(), saved + 1) << "also what was not saved by hand";
        written = ToJson(ReadCustomWaves("Desert")->waves);
    });
    ASSERT_TRUE(ann.Plays("press Right/Play \n until scene is Desert \n until health > 0"));
    EXPECT_EQ(ann.Ask([] { return ToJson(TheDirector().waves); }), written);

    // After a restart the waves can only come from what was stored.
    ann.game.Restart();
    EXPECT_EQ(ann.Ask([] { return ToJson(ReadCustomWaves("Desert")->waves); }), written);
}

// Visits the pages that show waves or offer them, and looks for texts that do not fit in any of
// the languages.
TEST_P(WaveWriting, FitsItsTextsInEveryLanguage) {
    const auto expectFit = [&](const char* panels) {
        // Counts down, so that the loop ends with language 0 and the scripts after it run in that
        // one again.
        for (int language = 10; language >= 0; --language)
            ann.game.Do([&] {
                LocalizationManager::instance->SetLanguage(language);
                EXPECT_THAT(Misfits(*FindByPath(panels)), testing::IsEmpty()) << language;
            });
    };
    // Two steps to the left reach the custom waves, which are still locked, so the text that says
    // what to win first has to fit as well.
    ASSERT_TRUE(
        ann.Plays("press Places/Create \n press Difficulty/Choice left \n press Difficulty/Choice left"));
    expectFit("/Menu/Create");
    ASSERT_TRUE(
        ann.Plays("press Modes/Protect \n press Difficulty/Choice left \n press Difficulty/Choice left"));
    expectFit("/Menu/Create");
    ASSERT_TRUE(
        ann.Plays("press Places/Campaign \n press Missions/DesertIntro \n "
                  "press Right/Difficulty left \n press Right/Difficulty left \n wait 0.2"));
    expectFit("/Menu/Campaign/Right");
    EXPECT_TRUE(ann.Plays("expect shown \"Win it on Hard first\""));

    // Opened directly, as the page cannot be reached through the menu before the level is won.
    ann.game.Do([] { CustomWavesPage::OpenFor("Desert"); });
    ASSERT_TRUE(ann.Plays("wait 0.2"));
    expectFit("/Menu/Custom waves");
    ASSERT_TRUE(ann.Plays("press Templates/Endless \n wait 0.2"));
    expectFit("/Menu/Custom waves");

    // The same sheet of waves is also in the hand menu of the editor, where it has to fit again.
    Edit(GameType::Survival, true);
    expectFit("/Player/Hand menu");
    ASSERT_TRUE(
        ann.Plays("press Battle/Difficulty right \n press Templates/Normal \n press Wave/Copy \n wait 0.2"));
    expectFit("/Player/Hand menu");
}

// Writes and saves waves with Tab, Enter and the arrow keys only.
TEST(CustomWaves, AreWrittenWithKeysAlone) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] { CustomWavesPage::OpenFor("Desert"); });
    // Taps Tab until the control is hovered and then taps the key on it. After 60 taps it gives up
    // and names the control, so a control that keys cannot reach fails the test and does not hang
    // it.
    const auto at = [&](const std::string& control, const std::string& key) {
        for (int taps = 0; taps < 60; ++taps) {
            if (ann.Ask([&] { return FindControl(control)->IsHovered(); }))
                return ann.Plays("tap " + key + " \n wait 0.1");
            if (const testing::AssertionResult moves = ann.Plays("tap Tab \n wait 0.05"); !moves)
                return moves;
        }
        return testing::AssertionFailure() << "no way to " << control;
    };
    ASSERT_TRUE(at("Templates/Easy", "Enter"));
    ASSERT_TRUE(at("Waves/Wave 3", "Enter"));
    ASSERT_TRUE(at("Enemies/Drackmahre", "Enter"));
    ASSERT_TRUE(at("How many/Bosses", "Right"));
    ASSERT_TRUE(at("Right/Save", "Enter"));
    ann.game.Do([] {
        // Throws if nothing was saved. The third wave has index 2.
        const Wave third = ReadCustomWaves("Desert").value().waves.at(2);
        EXPECT_EQ(third.bossTypes.at(0).enemyType, "Drackmahre");
        // The boss was chosen as one, and one step to the right makes two.
        EXPECT_EQ(third.bossesToSpawn, 2);
    });
}

// Presses each usable control of the page once and expects something on the screen to differ
// afterwards.
TEST(CustomWaves, HaveNoControlThatDoesNothing) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] { WriteCustomWaves("Desert", {std::vector<Wave>(12, WaveOfRunners(3, 1)), ""}); });
    // Puts what can be seen into one text: the path of each control, whether it is selected and
    // usable, and its words. A press that changes none of these counts as doing nothing.
    const auto look = [] {
        std::string seen;
        for (const Ref<Control>& control : FindAll<Control>())
            seen += control->Path() + (control->IsSelected() ? "+" : "-") +
                    (control->IsUsable() ? "+" : "-") +
                    (control->object.Get<Text>() ? control->object.Get<Text>()->Get() : "") + "\n";
        return seen;
    };
    std::vector<std::string> paths;
    // Opens the page anew for each control, so that one press does not influence the next.
    const auto open = [&] {
        ann.game.Do([] { CustomWavesPage::OpenFor("Desert"); });
        EXPECT_TRUE(ann.Plays("wait 0.1"));
    };
    open();
    ann.game.Do([&] {
        // Selected controls are left out, since choosing again what is chosen already may rightly
        // change nothing. The path loses its leading slash to fit the script.
        for (const Ref<Control>& control : FindFirst<CustomWavesPage>()->object.GetAllBelow<Control>())
            if (control->IsUsable() && !control->IsSelected())
                paths.push_back(control->object.Path().substr(1));
    });
    // Makes sure that the loop below has something to press.
    EXPECT_GT(paths.size(), 30u);
    for (const std::string& path : paths) {
        open();
        const std::string before = ann.Ask(look);
        // The word "right" gives a selector its direction.
        ASSERT_TRUE(ann.Plays("press \"" + path + "\" right \n wait 0.1"));
        EXPECT_NE(ann.Ask(look), before) << path;
        // Without what was changed.
        ann.game.Do([] {
            // The page is left before the waves are written, since leaving it may keep what was
            // changed, as going back does in the test above.
            MainMenuController::instance->OpenSection(MainMenuController::Section::Home);
            WriteCustomWaves("Desert", {std::vector<Wave>(12, WaveOfRunners(3, 1)), ""});
        });
    }
}

// Trying a map from the editor uses the map's main difficulty and the list that belongs to it.
TEST(MapWaves, AreTriedAtTheDifficultyOfTheMap) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        MapRecords::World map = NewMap(GameType::Defense, "Valley", "Desert");
        map.mainDifficulty = "Hard";
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        EditOwnMap(map.UID);
    });
    ASSERT_TRUE(
        ann.Plays("until scene is WorldEditor \n until health > 0 \n wait 0.5 \n mouse: tap E \n wait 0.5 \n"
                  "press Places/Waves \n wait 0.3 \n press Head/Play \n until scene is WorldBuilder \n"
                  "until health > 0"));
    ASSERT_TRUE(ann.Sees([] { return WorldBuilder::instance->worldLoaded; }));
    ann.game.Do([] {
        const MapRecords::World& map = WorldBuilder::instance->currentWorld;
        EXPECT_EQ(AppSettings::instance->difficulty, Difficulty::Hard);
        EXPECT_EQ(ToJson(TheDirector().waves), ToJson(map.stages.front().Waves.waves));
    });
}

// One writer deletes a wave while the other is changing a later one. The second must go on with
// the same wave, though its number is now another.
TEST(MapWaves, TwoMayWriteAtOnce) {
    Story story;
    // Messages take a tenth of a second, so that changes can cross on their way.
    story.peers.Weather() = {.delay = 0.1f};
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Name\" \n type Valley \n press \"New map/Others\" \n"
                  "press \"New map/Create\" \n until scene is WorldEditor \n until health > 0"));
    Story::Player& ben = story.Join("Ben", "Ann", Story::Gear::Mouse, "WorldEditor");
    const std::string open = "tap E \n wait 0.5 \n press Places/Waves \n wait 0.3 \n";
    // Ann has the first wave before her and Ben the fourth, which moves up when hers is deleted.
    ASSERT_TRUE(ann.Plays(open + "press \"Waves/Wave 1\""));
    ASSERT_TRUE(ben.Plays(open + "press \"Waves/Wave 4\""));

    // Ben's first change comes at about the same time as Ann's, and his second one about a second
    // after she has deleted her wave. It must reach index 2, where his wave is by then, and not
    // index 3.
    ann.Begins("press Enemies/Arack \n wait 0.5 \n press Wave/Delete \n wait 1");
    ben.Begins("press Enemies/BugBomb \n wait 1.5 \n press \"How many/Enemies\" right \n wait 1");
    ASSERT_TRUE(ann.Finishes());
    ASSERT_TRUE(ben.Finishes());
    // Both copies of the map must have come to the same result.
    for (Story::Player* player : {&ann, &ben})
        player->game.Do([] {
            const std::vector<Wave>& waves = MapDraft::instance->Map().stages.at(0).Waves.waves;
            ASSERT_EQ(waves.size(), 4u);
            EXPECT_EQ(waves[0].name, "The pack");
            // He still has the same wave before him, though it has moved up.
            EXPECT_EQ(waves[2].enemyTypes.back(), "BugBomb");
            EXPECT_EQ(waves[2].enemiesToSpawn, 16);
        });
    // The page follows as well: what was Wave 4 is now called Wave 3.
    EXPECT_TRUE(ben.Plays("expect shown \"Wave 3\""));
}

// Only Ann's game writes custom waves here, so Ben can have the two of them only from her.
TEST(CustomWaves, AreTheHostsForAllWhoPlayThem) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        // A win at Insane opens the custom waves too, not only one at Hard.
        AppSettings::instance->SetLevelCompleted("Outpost", "Insane");
        WriteCustomWaves("Desert", {{WaveOfRunners(3, 1), WaveOfRunners(4, 1)}, ""});
    });
    // The step at Access opens the game to others, and the way to the match leads through the
    // lobby, where Play is pressed again.
    ASSERT_TRUE(
        ann.Plays("press \"Custom game\" \n press Difficulty/Choice left \n press Difficulty/Choice left \n"
                  "press Head/Access right \n press Right/Play \n until scene is Lobby \n"
                  "press Right/Play \n until scene is Desert \n until health > 0"));
    Story::Player& ben = story.Join("Ben", "Ann");
    for (Story::Player* player : {&ann, &ben})
        EXPECT_EQ(player->Ask([] { return TheDirector().waves.size(); }), 2u);
}

// Changing the main difficulty moves lists about, but Easy, Normal and Hard must still play what
// they did before.
TEST(WaveDifficulties, StayWhatTheyAreWhenTheMainOneChanges) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] {
        MapRecords::World map = NewMap(GameType::Survival, "Valley", "Desert");
        map.autoDifficulties = false;
        // Two lists of different sizes beside the main one, so that a mix-up would show.
        map.stages[0].OtherDifficulties = {{{WaveOfRunners(7, 1)}, "Hard"}, {{WaveOfRunners(2, 1)}, "Easy"}};
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        EditOwnMap(map.UID);
    });
    ASSERT_TRUE(ann.Plays("until scene is WorldEditor \n until health > 0"));
    // Insane is left out, because it has no list at first and gets one when it becomes the main
    // difficulty.
    const auto played = [] {
        std::string all;
        const MapRecords::World& map = MapDraft::instance->Map();
        for (const MapRecords::WorldStage& stage : map.stages)
            for (const Difficulty difficulty : {Difficulty::Easy, Difficulty::Normal, Difficulty::Hard})
                all += ToJson(map.WavesOf(stage, difficulty).waves) + "\n";
        return all;
    };
    const std::string before = ann.Ask(played);
    // Hard has a list, which changes places with the main one. Insane has none, so Hard's waves
    // stay in the main list and a copy is filed under Hard. Going back to Normal fetches its own
    // list again.
    for (const char* name : {"Hard", "Insane", "Normal"}) {
        ann.game.Do([&] { ChangeMainDifficulty(name); });
        EXPECT_EQ(ann.Ask([] { return MapDraft::instance->Map().mainDifficulty; }), name);
        EXPECT_EQ(ann.Ask(played), before);
    }
    // With the other lists dropped and automatic difficulties on, the map no longer counts as
    // having several defined.
    ann.game.Do([] {
        DropOtherDifficulties("autoDifficulties", true);
        EXPECT_FALSE(MapDraft::instance->Map().HasMultiDifficultiesDefined());
    });
}

// Compares the cards in the template of the sheet with the kinds that the director knows. Both are
// sorted, so the order does not matter, but a missing, an extra or a doubled card fails.
TEST(WaveSheet, HasACardForEachEnemyThatWavesMayHave) {
    Story story;
    Story::Player& ann = InDesert(story);
    ann.game.Do([] {
        std::vector<std::string> kinds;
        for (const auto& enemy : Template("Wave sheet")->Get<CustomWaveCreatorController>()->enemies)
            kinds.push_back(enemy.kind);
        std::vector<std::string> allowed = TheDirector().enemyKinds;
        std::ranges::sort(kinds);
        std::ranges::sort(allowed);
        EXPECT_EQ(kinds, allowed);
    });
}

}  // namespace
