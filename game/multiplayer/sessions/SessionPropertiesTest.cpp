/*
 * Checks how settings turn into room properties, how properties turn back into settings, and how
 * many players a map allows. The first test writes a table with `SessionProperties` and looks at
 * its keys; the second feeds tables to `TakeRules` and reads the settings. Those settings are one
 * shared instance, so `WithSettings` gives each test a fresh game and creates the managers before
 * it hands them over.
 */
#include "game/multiplayer/sessions/SessionProperties.h"

#include <gmock/gmock.h>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/testing/WholeGame.h"

namespace {

void WithSettings(const std::function<void(AppSettings&)>& test) {
    WholeGame game;
    game.Do([&] {
        Create(*Template("Managers"));
        test(*AppSettings::instance);
    });
}

}  // namespace

TEST(SessionProperties, SayOnlyWhatHoldsInTheMode) {
    WithSettings([](AppSettings& settings) {
        // Both switches stay on throughout, so a 0 in the room comes from the mode: Roguelite
        // writes PvPAliens 0 and CoopMods 1, Supremacy the reverse.
        settings.allowPvPAliens = settings.coopMods = true;
        settings.currentPlanetID = 12;
        ChooseMode(GameType::Roguelite);
        ValueTable room = SessionProperties({"Desert"}, true);
        for (const std::string& key : ListedKeys())
            EXPECT_EQ(room.contains(key), key != "PlayerName") << key;
        EXPECT_EQ(room["PvPAliens"], Value(0));
        EXPECT_EQ(room["CoopMods"], Value(1));
        EXPECT_EQ(room["pid"], Value("12"));

        settings.currentPlanetID = -1;
        ChooseMode(GameType::Supremacy);
        room = SessionProperties({"Desert"}, false);
        EXPECT_FALSE(room.contains("Seed"));
        EXPECT_EQ(room["DurationType"], Value("FixedTime"));
        EXPECT_EQ(room["PvPAliens"], Value(1));
        EXPECT_EQ(room["CoopMods"], Value(0));
        EXPECT_EQ(room["pid"], Value(""));
    });
}

TEST(SessionProperties, AreTakenWhereTheyMakeSense) {
    WithSettings([](AppSettings& settings) {
        TakeRules(
            {{"GameType", "Roguelite"}, {"Difficulty", "Hard"}, {"GameDuration", "7.5"}, {"FillBots", 0}});
        // Each value goes to all four keys at once, as a wrong type for some and out of range for
        // others. The settings taken above must outlast every round.
        for (const Value& nonsense : ValueList{"easy", -2, std::nanf(""), 1e30f, ValueList{}, Value()}) {
            TakeRules({{"GameType", nonsense},
                       {"Difficulty", nonsense},
                       {"GameDuration", nonsense},
                       {"FillBots", nonsense}});
            EXPECT_EQ(settings.gameType, GameType::Roguelite);
            EXPECT_EQ(settings.difficulty, AppSettings::Difficulty::Hard);
            EXPECT_EQ(settings.GameDuration, 7.5f);
            EXPECT_FALSE(settings.fillPvPWithBots);
        }
    });
}

TEST(SessionProperties, OnlyPlayersMapsChooseHowManyPlay) {
    WithSettings([](AppSettings&) {
        // One character above the 35 that `IsNamedByMapId` still takes for an ordinary level, so
        // this is the shortest id.
        const std::string id(36, 'a');
        for (const auto& [level, wish, most] : {std::tuple<std::string, int, int>{"WorldBuilder", 0, 5},
                                                {id, 6, 6},
                                                {"WorldEditor", 6, 5},
                                                {"Tutorial", 6, 1},
                                                {"Nowhere", 6, 5}})
            EXPECT_EQ(MaximumPlayers({.level = level, .maxPlayers = wish}, 5), most) << level;
    });
}
