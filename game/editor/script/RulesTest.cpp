/*
 * Sends a scripted player through the rules page of the map editor and compares what she enters
 * there with the map's draft and with what the running match reports. Except in the test with two
 * players, a test begins with Open, which stores a new map, enters the editor and shows the rules.
 * PlayIt then leads from the editor into the match on that map. Key presses and clicks are scripts
 * run by Plays, one command to a line, while Ask and game.Do look into or change the game
 * directly. What a test does builds on the place where the step before has left the player, so the
 * order of scripts matters.
 */
#include "engine/objects/Find.h"
#include "engine/panels/Tabs.h"
#include "engine/panels/Text.h"
#include "engine/panels/TextField.h"
#include "engine/panels/Typing.h"
#include "game/command_ui/boards/InGameMenuUIController.h"
#include "game/command_ui/menu/ContextualUIGame.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/pages/WorldEditorUI.h"
#include "game/editor/script/MapRule.h"
#include "game/editor/script/RuleLine.h"
#include "game/editor/script/RulesPage.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/TestMatch.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/GameControllerConquer.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/match/strategist/Overmind.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/Senses.h"
#include "game/testing/Overflow.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

namespace {

/// Ann edits a new map, and plays on it.
class MapRules : public testing::Test {
protected:
    // A failed ASSERT leaves only this function, not the test that called it. Callers therefore
    // wrap it in ASSERT_NO_FATAL_FAILURE, or they would go on without an open editor.
    void Open(GameType mode, const std::string& protectMode = "") {
        ASSERT_TRUE(ann.Plays("wait 1"));
        ann.game.Do([&] {
            MapRecords::World map = NewMap(mode, "Valley", "Desert");
            // Only the Protect tests name a kind. An empty string keeps what NewMap has put there.
            if (!protectMode.empty())
                map.gameplayParameters.protectMode = protectMode;
            // Otherwise a new map has only the game's own rules.
            map.gameplayParameters.extraInitialSpawners = 0;
            // The file has to be in its folder before the editor is asked for it, and both use the
            // same UID to find it.
            PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
            EditOwnMap(map.UID);
        });
        // The name of the scene alone does not mean that the player can act, so the script also
        // waits for health before it taps E and goes to the rules.
        ASSERT_TRUE(
            ann.Plays("until scene is WorldEditor \n until health > 0 \n tap E \n wait 0.5 \n press "
                      "Tabs/Places/Rules \n wait 0.3"));
    }
    // Expects the menu of the editor to be open, since it presses Play in its head. It also checks
    // worldLoaded, so that a test does not read rules from a world that is still being built.
    void PlayIt() {
        ASSERT_TRUE(ann.Plays("press Head/Play \n until scene is WorldBuilder \n until health > 0"));
        ASSERT_TRUE(ann.Sees([] { return WorldBuilder::instance->worldLoaded; }));
    }

    Story story;
    // Made from the story above, which must stay declared first because members are initialized in
    // that order.
    Story::Player& ann = story.Add("Ann");
};

// One rule, from the page to the match. The name is that of the control on the page and also that
// of the MapRule, so it serves as the key to the rule's former value too.
struct RuleCase {
    const char* name;
    /// Nothing for a yes or no, which one press turns.
    std::string typed;
    // Runs in the game while the match is on. It gives a float for counts, seconds and switches
    // alike, so one comparison does for them; a switch that is on gives 1.
    std::function<float()> inMatch;
};

// The rules of the Match tab. RuleReturn is typed with a fraction on purpose: 12.6 must arrive in
// the match as 13. The functions are only stored here and called once a match runs, so the table
// can be built before any game exists.
const std::vector<RuleCase> CasesOfMatch{
    {"RuleHealth", "75", [] { return float(ZelvorCharacter::Local()->GetPlayerHealth()); }},
    {"RuleMinerals", "900", [] { return TheHub().GetInitialResources(false); }},
    {"RuleIncome", "9", [] { return AppSettings::instance->GetResourcesXSecond(false); }},
    {"RuleSupply", "41", [] { return TheHub().GetMaxSupply(false); }},
    {"RuleReturn", "12.6", [] { return TheHub().GetPlayerRespawnTime(false); }},
    {"RuleLives", "3", [] { return float(TheHub().GetRespawnLimit(false)); }},
    {"RulePause", "33", [] { return AppSettings::instance->GetWaveCoolDownTime(false); }},
    {"RuleDropship", "77", [] { return TheDirector().GetDropShipPeriod(false); }},
    {"RulePlayers", "2", [] { return MapRule::OfCrowd().Value(WorldBuilder::instance->currentWorld); }}};

// Goes through the match twice for each mode: first with changed rules, which the match must
// report, then with each rule reset, when it must report what the rules were worth at the start.
TEST_F(MapRules, AreFoundInTheMatchAndGiveTheGamesOwnBack) {
    const struct {
        GameType mode;
        const char* protectMode;
        // The rules of the Mode tab. That tab is opened even where the list is empty, as for
        // CaptureTheFlag. RuleRevenge is typed in percent but held as a fraction by the match, so
        // 0.4 is multiplied to compare with 40.
        std::vector<RuleCase> rules;
    } modes[]{
        {GameType::CaptureTheFlag, "", {}},
        {GameType::Conquer,
         "",
         {{"RuleHarvest", "31", [] { return float(Overmind::instance->GetCollectionRate(false)); }},
          {"RuleLarvae", "32", [] { return Overmind::instance->GetLarvaSpawnTimer(false); }},
          {"RuleNests", "2", [] { return float(Overmind::instance->GetExtraSpawners(false)); }},
          {"RuleRevenge", "40", [] { return Overmind::instance->GetGateProbability(false) * 100; }},
          {"RuleSoonest", "3", [] { return float(Overmind::instance->GetMinCycles(false)); }},
          {"RuleLatest", "11", [] { return float(Overmind::instance->GetMaxCycles(false)); }},
          {"RuleCorruptors", "",
           [] { return float(FindFirst<GameControllerConquer>()->GetConquerDisableCorruptos(false)); }}}},
        {GameType::Survival,
         "",
         {{"RuleRescue", "45",
           [] { return MatchMode::Played<GameControllerSurvival>()->GetExtractionTimer(false); }}}},
        {GameType::Protect,
         "Escort",
         {{"RuleSpeed", "3",
           [] { return float(MatchMode::Played<GameControllerProtect>()->GetEscortMinerSpeed(false)); }},
          {"RuleStops", "14",
           [] { return float(MatchMode::Played<GameControllerProtect>()->GetEscortCheckpointTime(false)); }},
          {"RuleRaids", "",
           [] {
               return float(
                   MatchMode::Played<GameControllerProtect>()->GetEscortCheckpointAllowEnemies(false));
           }}}},
        {GameType::Protect,
         "Payload",
         {{"RuleBomb", "99",
           [] { return float(MatchMode::Played<GameControllerProtect>()->GetPayloadBombTimer(false)); }}}}};
    // What the page promises is what this player's own difficulty gives.
    ann.game.Do([] { AppSettings::instance->defaultDifficulty = AppSettings::Difficulty::Easy; });
    for (const auto& mode : modes) {
        // Protect comes twice in the list, so its kind is added to tell the two runs apart in a
        // failure.
        SCOPED_TRACE(std::string(NameOf(mode.mode)) + mode.protectMode);
        ASSERT_NO_FATAL_FAILURE(Open(mode.mode, mode.protectMode));
        // Taken before the first change, to compare the map with after the resets.
        const std::string before =
            ann.Ask([] { return MapRecords::World::ToJSON(MapDraft::instance->Map()); });
        // The value of each rule by its name, as it was before anything was typed. The second
        // match is held against these.
        std::map<std::string, float> own;
        std::vector<RuleCase> ofMatch = CasesOfMatch;
        // Its hive attacks when it likes.
        if (mode.mode == GameType::Conquer)
            std::erase_if(ofMatch,
                          [](const RuleCase& rule) { return rule.name == std::string("RulePause"); });
        // Opens the tab and sets its rules one by one. A number becomes "press RuleHealth, type
        // 75, tap Enter"; a switch has no text and is only pressed. As in Open, an ASSERT in here
        // ends just the lambda.
        const auto change = [&](const std::vector<RuleCase>& rules, const std::string& tab) {
            ASSERT_TRUE(ann.Plays("press Body/Tabs/" + tab));
            for (const RuleCase& rule : rules)
                ASSERT_TRUE(
                    ann.Plays("press " + std::string(rule.name) +
                              (rule.typed.empty() ? "" : " \n type " + rule.typed + " \n tap Enter")));
        };
        // Has to run before the first change, or it would remember the typed values. OfCrowd gives
        // a single rule and is put into a vector so that the same loop can take it.
        ann.game.Do([&] {
            const MapRecords::World& map = MapDraft::instance->Map();
            for (const auto& rules :
                 {MapRule::OfMatch, MapRule::OfMode(map), std::vector{MapRule::OfCrowd()}})
                for (const MapRule& rule : rules)
                    own[rule.name] = rule.Value(map);
        });
        ASSERT_NO_FATAL_FAILURE(change(ofMatch, "Match"));
        ASSERT_NO_FATAL_FAILURE(change(mode.rules, "Mode"));
        ASSERT_NO_FATAL_FAILURE(PlayIt());
        // A switch must have been off, so that one press gives 1. Numbers are expected rounded:
        // "75" gives 75 and "12.6" gives 13.
        for (const auto& rules : {ofMatch, mode.rules})
            for (const RuleCase& rule : rules)
                EXPECT_EQ(ann.Ask(rule.inMatch), rule.typed.empty() ? 1 : std::round(std::stof(rule.typed)))
                    << rule.name;

        // Back, and each arrow pressed.
        ann.game.Do([] { EditOwnMap(PlayedOwnMap()); });
        // The editor has been loaded anew, so the way to the rules is the same as in Open.
        ASSERT_TRUE(
            ann.Plays("until scene is WorldEditor \n until health > 0 \n tap E \n wait 0.5 \n press "
                      "Tabs/Places/Rules \n wait 0.3"));
        // The arrow sits in the line of its rule, so the tab with that line has to be open first.
        // The same lists are used as for typing, which leaves no changed rule without its reset.
        for (const auto& [tab, rules] : {std::pair("Match", ofMatch), std::pair("Mode", mode.rules)}) {
            ASSERT_TRUE(ann.Plays("press Body/Tabs/" + std::string(tab)));
            for (const RuleCase& rule : rules)
                ASSERT_TRUE(ann.Plays("press " + std::string(rule.name) + "/Right/Reset"));
        }
        ann.game.Do([&] {
            // The old text is loaded and written again, so that both sides come from the same
            // writer and differ only if a parameter does.
            const MapRecords::World was = MapRecords::World::LoadFromJSON(before);
            EXPECT_EQ(ToJson(MapDraft::instance->Map().gameplayParameters), ToJson(was.gameplayParameters));
        });
        ASSERT_NO_FATAL_FAILURE(PlayIt());
        // No rounding here: the match has to give exactly the value that the rule had before it
        // was touched.
        for (const auto& rules : {ofMatch, mode.rules})
            for (const RuleCase& rule : rules)
                EXPECT_EQ(ann.Ask(rule.inMatch), own.at(rule.name)) << rule.name;
        // Open starts the next mode from the main menu, so the session must be over by then.
        ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
        ASSERT_TRUE(ann.Plays("until scene is MainMenu"));
    }
}

// Commas and points may part thousands or decimals, depending on where they stand. The cases run
// on one map and build on each other: what one leaves in the record is what the next starts from.
TEST_F(MapRules, TakeWholeNumbersAsTheyAreWrittenAnywhere) {
    ASSERT_NO_FATAL_FAILURE(Open(GameType::Defense));
    const auto minerals = [&] {
        return ann.Ask([] { return MapDraft::instance->Map().gameplayParameters.initialMinerals; });
    };
    // Three digits after the sign make thousands, so "2.500" is 2500, while "12,6" is a fraction
    // and becomes 13. "7,50x" is no number and leaves the 13 of the case before. "3.000,2" loses
    // its fraction and is kept as 3000, without a word about it. An empty `told` means that
    // neither message may be seen.
    const struct {
        const char* typed;
        int kept;
        std::string told = "";
    } cases[] = {{"1,250", 1250},
                 {"2.500", 2500},
                 {"12,6", 13, "Rounded to $13."},
                 {"7,50x", 13, "Allowed: $1–100000. The value is $13."},
                 {"3.000,2", 3000}};
    for (const auto& it : cases) {
        // A refused text is known by the record staying at this value, so it is read before
        // anything is typed.
        const int before = minerals();
        ASSERT_TRUE(ann.Plays("press Body/Tabs/Match \n wait 0.2 \n press RuleMinerals \n type " +
                              std::string(it.typed) + " \n wait 0.1"));
        // Asked before Enter, while the field still has the typing and can say whether it reads a
        // number.
        const bool isTaken = ann.Ask([] { return Typing::Current().Field()->Number().has_value(); });
        // This works because each accepted case differs from the one before it: 1250, 2500, 13 and
        // 3000. Only "7,50x" keeps the old value and must have been refused.
        EXPECT_EQ(isTaken, it.kept != before) << it.typed << " has a warning only if it is refused";
        ASSERT_TRUE(ann.Plays("tap Enter \n wait 0.1"));
        EXPECT_EQ(minerals(), it.kept) << it.typed;
        // Looks for both messages in each case, so that a wrong one is noticed as well as a
        // lacking one. After "12,6" the first is built as "Rounded to $13.", equals `told` and
        // must be seen; the second differs and must not be.
        for (const std::string words : {"Rounded to $", "Allowed: $1–100000. The value is $"}) {
            const std::string told = words + std::to_string(it.kept) + ".";
            EXPECT_EQ(ann.Ask([&] { return Senses::Reads(told); }), it.told == told) << it.typed;
        }
    }
    // Both are numbers, but below the least allowed value of 1, so the 3000 of the last case
    // stays. The two refusals use the same words; the wait before each gives the earlier message
    // time to go, so that the second is not taken for the first.
    for (const std::string tooLittle : {"0", "-5"}) {
        ASSERT_TRUE(
            ann.Plays("wait 3.2 \n press RuleMinerals \n type " + tooLittle + " \n tap Enter \n wait 0.1"));
        EXPECT_EQ(minerals(), 3000) << tooLittle;
        EXPECT_TRUE(ann.Ask([] { return Senses::Reads("Allowed: $1–100000. The value is $3000."); }));
    }
}

// Escape drops what is being typed, while going elsewhere keeps it.
TEST_F(MapRules, AreLeftAsTheyWereByEscapeLikeAllThatIsTyped) {
    ASSERT_NO_FATAL_FAILURE(Open(GameType::Defense));
    const auto record = [&] { return ann.Ask([] { return ToJson(MapDraft::instance->Map()); }); };
    const std::string before = record();
    // Ends with the 7 still in the field and no Enter, so that the next command decides what
    // becomes of it.
    const std::string writeLives =
        "press Body/Tabs/Match \n wait 0.2 \n press RuleLives \n type 7 \n wait 0.1 \n";
    ASSERT_TRUE(ann.Plays(writeLives + "tap Escape \n wait 0.3"));
    EXPECT_EQ(record(), before);
    // The page is still open.
    ASSERT_TRUE(ann.Plays(writeLives + "press Body/Tabs/Match \n wait 0.3"));
    // Pressing the tab has ended the typing, and that alone was enough to write the 7.
    EXPECT_EQ(ann.Ask([] { return MapDraft::instance->Map().gameplayParameters.respawnLimit; }), 7);

    // The name of the map is typed on another page, which must treat Escape in the same way.
    ASSERT_TRUE(ann.Plays("press Tabs/Places/Map \n wait 0.3 \n press Name \n type x \n wait 0.1"));
    // Stands for a change by another editor that arrives while the x is still in the field.
    ann.game.Do([] { MapDraft::instance->Change("title", std::string("Gorge")); });
    ASSERT_TRUE(ann.Plays("tap Escape \n wait 0.3"));
    // Escape must not bring back the title from when the typing began, as that would undo the
    // other change.
    EXPECT_EQ(ann.Ask([] { return MapDraft::instance->Map().title; }), "Gorge")
        << "what somebody else wrote meanwhile";
    // The field has to show the new title as well; the record alone being right would not be
    // enough.
    EXPECT_EQ(ann.Ask([] { return FindFirst<WorldEditorUI>()->mapName->Get(); }), "Gorge");
}

// The name has to agree in four places: the tab of the mode, the page of the map, the card in the
// match and the menu that Escape opens.
TEST_F(MapRules, CallAnEscortTheSameFromTheEditorToTheMatch) {
    // First the kind as the record has it, then the name that players see. Payload is shown as
    // "Protect".
    const std::pair<const char*, const char*> names[] = {{"Escort", "Escort"}, {"Payload", "Protect"}};
    for (const auto& [kind, name] : names) {
        SCOPED_TRACE(kind);
        ASSERT_NO_FATAL_FAILURE(Open(GameType::Protect, kind));
        EXPECT_EQ(ann.Ask([] { return FindFirst<RulesPage>()->modeTab->Get(); }), name);
        ASSERT_TRUE(ann.Plays("press Tabs/Places/Map \n wait 0.3"));
        EXPECT_EQ(ann.Ask([] { return FindFirst<WorldEditorUI>()->gameType->Get(); }), name);
        ASSERT_NO_FATAL_FAILURE(PlayIt());
        ASSERT_TRUE(ann.Plays("wait 1.5"));
        // In the match the difficulty follows the name, as in "Escort · Normal".
        const std::string inMatch = std::string(name) + " · Normal";
        EXPECT_EQ(ann.Ask([] { return FindFirst<InGameMenuUIController>()->rules->Get(); }), inMatch);
        ASSERT_TRUE(ann.Plays("tap Escape \n wait 0.5"));
        EXPECT_EQ(ann.Ask([] { return FindFirst<ContextualUIGame>()->typeDesc->Get(); }), inMatch);
        ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
        ASSERT_TRUE(ann.Plays("until scene is MainMenu"));
    }
}

// One place on the page serves for the explanation of a rule and for refusals. A refusal takes it
// over for a while and then gives it back.
TEST_F(MapRules, AreExplainedAboveThemAllUnlessSomethingElseIsSaid) {
    const auto reads = [&](const char* words) { return ann.Ask([=] { return Senses::Reads(words); }); };
    const char *const about = "Whether players may fly", *const refusal = "At least one must stay.";
    ASSERT_NO_FATAL_FAILURE(Open(GameType::Defense));
    ASSERT_TRUE(ann.Plays("press Body/Tabs/General \n press RuleJetpack \n wait 0.2"));
    EXPECT_TRUE(reads(about));
    // Raised directly, since only the words on the page matter here and not what was refused.
    ann.game.Do([] { SayNo("LastStays"); });
    ASSERT_TRUE(ann.Plays("wait 1"));
    EXPECT_TRUE(reads(refusal));
    // With the wait before, 3.5 seconds have passed since the refusal. By then the explanation of
    // the rule must have returned by itself.
    ASSERT_TRUE(ann.Plays("wait 2.5"));
    EXPECT_TRUE(reads(about));
    ASSERT_TRUE(ann.Plays("press Tabs/Places/Map \n wait 0.2"));
    // The explanation belongs to the rule and must not stay when its page is left.
    EXPECT_FALSE(reads(about));
}

// First opens the tabs and the limits without changing anything, then changes some and looks for
// the outcome in the match.
TEST_F(MapRules, SayWhatIsAllowedAndHowManyGatesThereAre) {
    const std::string weapons = "press Limits/Weapons \n", units = "press Limits/Units \n",
                      match = "press Body/Tabs/Match \n";
    ASSERT_NO_FATAL_FAILURE(Open(GameType::Conquer));
    const std::string before = ann.Ask([] { return ToJson(MapDraft::instance->Map()); });
    // Looking changes nothing.
    ASSERT_TRUE(ann.Plays("press Body/Tabs/General \n wait 0.3 \n press Body/Tabs/Mode \n wait 0.3 \n" +
                          match + weapons + "wait 0.3 \n" + match + units + "wait 0.3"));
    EXPECT_EQ(ann.Ask([] { return ToJson(MapDraft::instance->Map()); }), before);
    // Checked besides the record, since a draft could be marked as changed though its content is
    // the same.
    EXPECT_FALSE(ann.Ask([] { return MapDraft::instance->HasChanges(); }));
    ASSERT_TRUE(ann.Plays(match + "wait 0.3"));
    EXPECT_TRUE(ann.Ask([] { return Senses::Reads("Dropship"); }));
    // The same reason for which the first test takes RulePause out for Conquer.
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Pause"); })) << "between waves that never come";

    // AK2 is pressed twice and ends up allowed again, AK5 and Bunker once and end up forbidden.
    // For the gates, two steps right and one left make one more than before.
    ASSERT_TRUE(ann.Plays(units + "press Rows/Bunker \n" + match + weapons +
                          "press Rows/AK2 \n press Rows/AK5 \n press Rows/AK2 \n press Body/Tabs/General \n"
                          "press RuleJetpack \n press Body/Tabs/Mode \n"
                          "press Mode/Gates right \n press Mode/Gates right \n wait 0.5 \n"
                          "press Mode/Gates left \n wait 0.5"));
    ASSERT_NO_FATAL_FAILURE(PlayIt());
    ann.game.Do([] {
        EXPECT_TRUE(TheHub().IsWeaponAllowed("AK2"));
        EXPECT_FALSE(TheHub().IsWeaponAllowed("AK5"));
        EXPECT_TRUE(TheHub().IsWeaponAllowed("AK6"));
        const MapRecords::World& map = WorldBuilder::instance->currentWorld;
        const std::vector<std::string>& allowed = map.gameplayParameters.allowedUnits;
        // Turret was not pressed and shows that the list still has the other units, and is not
        // just empty.
        EXPECT_TRUE(std::ranges::count(allowed, "Turret"));
        EXPECT_FALSE(std::ranges::count(allowed, "Bunker"));
        EXPECT_TRUE(ZelvorPlayerController::instance->GetJetPackDisabled(false));
        // One gate from the start and one more from the presses.
        EXPECT_EQ(map.stages.at(0).Targets.size(), 2u);
        EXPECT_TRUE(ModifiersOf(map).starts_with("Allowed weapons: AK9, KL228, "));
        // Switching AK2 off took it from the list and switching it on again put it at the end, so
        // it now comes after the weapons that were not touched.
        EXPECT_TRUE(ModifiersOf(map).ends_with(", AK2, Units restrictions"));
        // Fixed words, not those of this map: the page shortens the names, for example "Army
        // limit" to "Army size".
        EXPECT_EQ(ModifiersOnPage("Allowed weapons: AK9, AK2, Units restrictions, Player health, Army limit"),
                  "Weapons: AK9, AK2, Units, Health, Army size");
    });
}

// Two players change different rules of one map at the same time, and neither change may be lost.
TEST_F(MapRules, AreWrittenByTwoAtOnce) {
    // Used by both players, as Ben also arrives in the editor and has to find his way to the
    // rules.
    const std::string toRules =
        "until scene is WorldEditor \n until health > 0 \n wait 1 \n tap E \n wait 0.5 \n"
        "press Tabs/Places/Map \n wait 0.3 \n press Tabs/Places/Rules \n wait 0.3 \n";
    // The map is made through the menu here and opened to others, since Ben has to find Ann's game
    // in the list.
    ASSERT_TRUE(
        ann.Plays("press Editor \n press \"New map/Name\" \n type Valley \n press \"New map/Others\" \n"
                  "press \"New map/Create\" \n" +
                  toRules));
    Story::Player& ben = story.Add("Ben");
    ASSERT_TRUE(ben.Plays("press \"Join a game\" \n press Ann \n" + toRules));
    // Begins does not wait for the end of a script, so the two run side by side. Had Plays been
    // used, the second change would come only after the first was done.
    ann.Begins("press RuleHealth \n type 75 \n tap Enter \n wait 0.5");
    ben.Begins("press RuleMinerals \n type 900 \n tap Enter \n wait 0.5");
    for (Story::Player* player : {&ann, &ben})
        ASSERT_TRUE(player->Finishes());
    // Each must see both values, the own one and the one that came from the other.
    for (Story::Player* player : {&ann, &ben})
        EXPECT_TRUE(player->Sees([] { return Senses::Reads("75") && Senses::Reads("$900"); }));
}

// A setting that would leave only the main list first asks whether the other waves may go. Keep
// must leave both the setting and the lists alone, and Drop must carry the change out.
TEST_F(MapRules, AskBeforeWavesOfOtherDifficultiesGo) {
    ASSERT_NO_FATAL_FAILURE(Open(GameType::Defense));
    const auto others = [&] {
        return ann.Ask([] { return MapDraft::instance->Map().stages[0].OtherDifficulties.size(); });
    };
    // Builds the state directly: automatic difficulties off, and one list for Hard added at the
    // end of the first stage's others, which is what the "-" in the path stands for.
    ann.game.Do([] {
        MapDraft::instance->Change("autoDifficulties", false);
        MapDraft::instance->Change("stages/0/OtherDifficulties/-",
                                   WaveManagerConfig{{WaveOfRunners(3, 1)}, "Hard"});
    });
    // Remembered to recognize the list after it has changed places.
    const std::string hard =
        ann.Ask([] { return ToJson(MapDraft::instance->Map().stages[0].OtherDifficulties[0].waves); });
    ASSERT_TRUE(
        ann.Plays("press Body/Tabs/General \n press General/Several \n press Question/Keep \n wait 0.5"));
    EXPECT_EQ(others(), 1u);
    // After the second Keep, one step right makes Hard the main difficulty instead of Normal.
    ASSERT_TRUE(
        ann.Plays("press General/Automatic \n press Question/Keep \n wait 0.5 \n press Difficulty/Choice "
                  "right \n wait 0.3"));
    ann.game.Do([&] {
        // Hard's waves now stand in the main list and the former main list is among the others
        // under "Normal".
        const MapRecords::World& map = MapDraft::instance->Map();
        EXPECT_FALSE(map.autoDifficulties);
        EXPECT_TRUE(map.supportsMultipleDifficulties);
        EXPECT_EQ(map.mainDifficulty, "Hard");
        EXPECT_EQ(ToJson(map.stages[0].Waves.waves), hard) << "they change places";
        EXPECT_EQ(map.stages[0].OtherDifficulties.at(0).Difficulty, "Normal");
    });
    // Now the question is answered with Drop: the list that was kept twice is gone and the setting
    // is on.
    ASSERT_TRUE(ann.Plays("press General/Automatic \n press Question/Drop \n wait 0.5"));
    EXPECT_EQ(others(), 0u);
    EXPECT_TRUE(ann.Ask([] { return MapDraft::instance->Map().autoDifficulties; }));
}

// A long description must neither run out of the card in the match nor out of the menu. The open
// tag in the text has to appear as it was written.
TEST_F(MapRules, StandBelowWhatTheMakerSaysOfTheMap) {
    std::string words = "Mind the <b>gap.";
    // Each round adds 48 characters to the first 16, so the loop ends at 1024.
    while (words.size() < 1000)
        words += " Wherever you go, the Maximilian Gorge is wider.";
    ASSERT_NO_FATAL_FAILURE(Open(GameType::Defense));
    ann.game.Do([&] { MapDraft::instance->Change("description", words); });
    ASSERT_NO_FATAL_FAILURE(PlayIt());
    ASSERT_TRUE(ann.Plays("wait 1.5"));
    ann.game.Do([&] {
        const InGameMenuUIController& card = *FindFirst<InGameMenuUIController>();
        EXPECT_TRUE(card.briefing->object.IsActive());
        // Compares only the first 200 bytes, so that the card is free to shorten the text after
        // them.
        EXPECT_TRUE(words.starts_with(card.briefing->Get().substr(0, 200))) << card.briefing->Get();
        EXPECT_EQ(Misfits(card.object), std::vector<std::string>());
    });
    // Two extremes: 300 characters without a space at which a line could break, and 300 very short
    // lines.
    for (const std::string piece : {"峡", "Go!\n"}) {
        std::string many;
        for (int i = 0; i < 300; ++i)
            many += piece;
        // Set in the running match, so that each text can be tried without a new journey through
        // the editor. The title gets it too.
        ann.game.Do([&] {
            WorldBuilder::instance->currentWorld.title = WorldBuilder::instance->currentWorld.description =
                many;
        });
        ASSERT_TRUE(ann.Plays("wait 1.5"));
        ann.game.Do([&] {
            const InGameMenuUIController& card = *FindFirst<InGameMenuUIController>();
            // Three bytes are the whole Chinese character in UTF-8, and "Go!" without its line
            // break.
            EXPECT_TRUE(card.briefing->Get().starts_with(piece.substr(0, 3))) << card.briefing->Get();
            EXPECT_EQ(Misfits(card.object), std::vector<std::string>()) << piece;
        });
        ASSERT_TRUE(ann.Plays("tap Escape \n wait 0.5"));
        ann.game.Do([&] {
            EXPECT_EQ(Misfits(FindFirst<ContextualUIGame>()->object), std::vector<std::string>()) << piece;
        });
        // Escape once more leaves the menu, so that the next text is looked at on the card again.
        ASSERT_TRUE(ann.Plays("tap Escape \n wait 0.5"));
    }
}

// Reaches a rule, changes it and confirms it without the mouse.
TEST_F(MapRules, AreChangedWithKeysAlone) {
    ASSERT_NO_FATAL_FAILURE(Open(GameType::Defense));
    // The short wait lets the game act on a key before the next one comes.
    const auto press = [&](PanelKey key) {
        ann.game.Do([&] { Typing::Current().Press(key); });
        ASSERT_TRUE(ann.Plays("wait 0.02"));
    };
    // Whether the keys have come to the line of RuleHealth, seen by its button being hovered.
    const auto isOver = [] {
        return std::ranges::any_of(FindAll<RuleLine>(), [](const Ref<RuleLine>& line) {
            return line->object.Name() == "RuleHealth" && line->object.Get<Button>()->IsHovered();
        });
    };
    // Stops after 40 steps, so that a control which cannot be reached does not hang the test; the
    // record then fails the last check.
    for (int steps = 0; steps < 40 && !ann.Ask(isOver); ++steps)
        press(PanelKey::Next);
    // The first Enter starts typing in the line and the second one takes the 75.
    press(PanelKey::Enter);
    ann.game.Do([] { Typing::Current().Type("75"); });
    press(PanelKey::Enter);
    EXPECT_EQ(ann.Ask([] { return MapDraft::instance->Map().gameplayParameters.playerHealth; }), 75);
}

// Looks at each tab in each language, with the rules changed, since changed lines are the ones to
// be judged here.
TEST_F(MapRules, FitTheirPageInAllLanguages) {
    for (const GameType mode :
         {GameType::Conquer, GameType::Survival, GameType::Defense, GameType::CaptureTheFlag}) {
        ASSERT_NO_FATAL_FAILURE(Open(mode));
        ann.game.Do([] {
            const MapRecords::World& map = MapDraft::instance->Map();
            // Turns each switch over, as 1 - 0 gives 1, and asks for 9876 in the others, so that
            // the numbers take up some width.
            for (const auto& rules : {MapRule::OfMatch, MapRule::OfMode(map), MapRule::OfPlayers()})
                for (const MapRule& rule : rules)
                    rule.Set(rule.IsSwitch() ? 1 - rule.Value(map) : 9876);
        });
        for (int language = 0; language < 11; ++language)
            for (const char* tab : {"General", "Match", "Mode"}) {
                SCOPED_TRACE(LocalizationManager::GetLanguageCode(language) + " " + tab);
                // Tabs are opened directly and not pressed, as only their look is tested here.
                ann.game.Do([&] {
                    LocalizationManager::instance->SetLanguage(language);
                    FindFirst<RulesPage>()->tabs->Open(tab);
                });
                ASSERT_TRUE(ann.Plays("wait 0.1"));
                ann.game.Do([] {
                    EXPECT_EQ(Misfits(FindFirst<RulesPage>()->object), std::vector<std::string>());
                    for (const Ref<RuleLine>& line : FindAll<RuleLine>()) {
                        const Ref<Box> box = line->object.Get<Box>();
                        // The right part of a line takes its width first and the name gets the
                        // rest. With 400 for the content and 150 for the right part, no word of
                        // the name may be wider than 250.
                        const float taken = line->object.FindChild("Right")->Get<Box>()->Extent().x;
                        EXPECT_FALSE(line->name->BreaksWords(box->Content().Size().x - taken))
                            << line->name->Get() << " " << line->value->Get();
                    }
                });
            }
        // The language is put back before the session ends, so that the next mode begins as the
        // first one did.
        ann.game.Do([] {
            LocalizationManager::instance->SetLanguage(0);
            CorePhotonLauncher::LeaveSession();
        });
        ASSERT_TRUE(ann.Plays("until scene is MainMenu"));
    }
}

}  // namespace
