#include <thread>

#include "game/editor/EditorTravel.h"
#include "game/editor/MapDraft.h"
#include "game/editor/NewMap.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/script/MapRule.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/TestMatch.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/match/strategist/Overmind.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

namespace {

/// Ann edits a new map, and plays on it.
class MapRules : public testing::Test {
protected:
    void Open(GameType mode, const std::string& protectMode = "") {
        ASSERT_TRUE(ann.Plays("wait 1"));
        ann.game.Do([&] {
            MapRecords::World map = NewMap(mode, "Valley", "Desert");
            if (!protectMode.empty())
                map.gameplayParameters.protectMode = protectMode;
            PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
            EditOwnMap(map.UID);
        });
        ASSERT_TRUE(
            ann.Plays("until scene is WorldEditor \n until health > 0 \n tap E \n wait 0.5 \n press "
                      "Tabs/Places/Rules \n wait 0.3"));
    }
    void PlayIt() {
        ASSERT_TRUE(ann.Plays("press Head/Play \n until scene is WorldBuilder \n until health > 0"));
        ASSERT_TRUE(ann.Sees([] { return WorldBuilder::instance->worldLoaded; }));
    }

    Story story;
    Story::Player& ann = story.Add("Ann");
};

struct RuleCase {
    const char *name, *typed;
    std::function<float()> inMatch;
};

const std::vector<RuleCase> CasesOfMatch{
    {"RuleHealth", "75", [] { return float(ZelvorCharacter::Local()->GetPlayerHealth()); }},
    {"RuleMinerals", "900", [] { return TheHub().GetInitialResources(false); }},
    {"RuleIncome", "9", [] { return AppSettings::instance->GetResourcesXSecond(false); }},
    {"RuleSupply", "41", [] { return TheHub().GetMaxSupply(false); }},
    {"RuleReturn", "12.6", [] { return TheHub().GetPlayerRespawnTime(false); }},
    {"RuleLives", "3", [] { return float(TheHub().GetRespawnLimit(false)); }},
    {"RulePause", "33", [] { return AppSettings::instance->GetWaveCoolDownTime(false); }},
    {"RuleDropship", "77", [] { return TheDirector().GetDropShipPeriod(false); }}};

TEST_F(MapRules, AreFoundInTheMatchAndGiveTheGamesOwnBack) {
    const struct {
        GameType mode;
        const char* protectMode;
        std::vector<RuleCase> rules;
    } modes[]{
        {GameType::Conquer,
         "",
         {{"RuleHarvest", "31", [] { return float(Overmind::instance->GetCollectionRate(false)); }},
          {"RuleLarvae", "32", [] { return Overmind::instance->GetLarvaSpawnTimer(false); }},
          {"RuleNests", "2", [] { return float(Overmind::instance->GetExtraSpawners(false)); }},
          {"RuleRevenge", "40", [] { return Overmind::instance->GetGateProbability(false) * 100; }},
          {"RuleSoonest", "3", [] { return float(Overmind::instance->GetMinCycles(false)); }},
          {"RuleLatest", "11", [] { return float(Overmind::instance->GetMaxCycles(false)); }}}},
        {GameType::Survival,
         "",
         {{"RuleRescue", "45",
           [] { return MatchMode::Played<GameControllerSurvival>()->GetExtractionTimer(false); }}}},
        {GameType::Protect,
         "Escort",
         {{"RuleSpeed", "3",
           [] { return float(MatchMode::Played<GameControllerProtect>()->GetEscortMinerSpeed(false)); }},
          {"RuleStops", "14",
           [] {
               return float(MatchMode::Played<GameControllerProtect>()->GetEscortCheckpointTime(false));
           }}}},
        {GameType::Protect,
         "Payload",
         {{"RuleBomb", "99",
           [] { return float(MatchMode::Played<GameControllerProtect>()->GetPayloadBombTimer(false)); }}}}};
    for (const auto& mode : modes) {
        SCOPED_TRACE(std::string(NameOf(mode.mode)) + mode.protectMode);
        ASSERT_NO_FATAL_FAILURE(Open(mode.mode, mode.protectMode));
        const std::string before =
            ann.Ask([] { return MapRecords::World::ToJSON(MapDraft::instance->Map()); });
        std::map<std::string, float> own;
        const auto change = [&](const std::vector<RuleCase>& rules, const std::string& tab) {
            ASSERT_TRUE(ann.Plays("press Body/Tabs/" + tab));
            for (const RuleCase& rule : rules)
                ASSERT_TRUE(ann.Plays("press " + std::string(rule.name) + " \n type " + rule.typed +
                                      " \n tap Enter"));
        };
        ann.game.Do([&] {
            const MapRecords::World& map = MapDraft::instance->Map();
            for (const auto& rules : {MapRule::OfMatch, MapRule::OfMode(map)})
                for (const MapRule& rule : rules)
                    own[rule.name] = rule.Value(map);
        });
        ASSERT_NO_FATAL_FAILURE(change(CasesOfMatch, "Match"));
        ASSERT_NO_FATAL_FAILURE(change(mode.rules, "Mode"));
        ASSERT_NO_FATAL_FAILURE(PlayIt());
        for (const auto& rules : {CasesOfMatch, mode.rules})
            for (const RuleCase& rule : rules)
                EXPECT_EQ(ann.Ask(rule.inMatch), std::nearbyint(std::stof(rule.typed))) << rule.name;

        // Back, and each arrow pressed.
        ann.game.Do([] { EditOwnMap(PlayedOwnMap()); });
        ASSERT_TRUE(
            ann.Plays("until scene is WorldEditor \n until health > 0 \n tap E \n wait 0.5 \n press "
                      "Tabs/Places/Rules \n wait 0.3"));
        for (const auto& [tab, rules] : {std::pair("Match", CasesOfMatch), std::pair("Mode", mode.rules)}) {
            ASSERT_TRUE(ann.Plays("press Body/Tabs/" + std::string(tab)));
            for (const RuleCase& rule : rules)
                ASSERT_TRUE(ann.Plays("press " + std::string(rule.name) + "/Right/Reset"));
        }
        ann.game.Do([&] {
            const MapRecords::World was = MapRecords::World::LoadFromJSON(before);
            EXPECT_EQ(ToJson(MapDraft::instance->Map().gameplayParameters), ToJson(was.gameplayParameters));
        });
        ASSERT_NO_FATAL_FAILURE(PlayIt());
        for (const auto& rules : {CasesOfMatch, mode.rules})
            for (const RuleCase& rule : rules)
                EXPECT_EQ(ann.Ask(rule.inMatch), own.at(rule.name)) << rule.name;
        ann.game.Do([] { CorePhotonLauncher::LeaveSession(); });
        ASSERT_TRUE(ann.Plays("until scene is MainMenu"));
    }
}

}  // namespace
