/*
 * Checks that the game copes with maps whose contents are broken or far too large. The first test
 * damages a sample map, travels to it, waits until it is either loaded or given up, and starts the
 * match if it can; errors logged on the way fail it. The parameter seeds all its draws, so the
 * same seed damages the same places again. The second test hands outsized texts and lists to
 * `TameMap` and measures what is left.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "game/match/TestMatch.h"
#include "game/world/TestMap.h"

namespace {

// A value comes before its parts, so the first pointer is that of the root.
void CollectValues(Json& json, std::vector<Json*>& values) {
    values.push_back(&json);
    if (json.is_structured())
        for (Json& part : json)
            CollectValues(part, values);
}

/// In a few places of the record, or in the bytes of one of its files.
void WriteDamagedMap(int sample, Random& random) {
    const std::vector<Json> poisons = Json::parse(
        R"([null, true, 0, -1, 7, 1e30, -1e30, 1e-30, 2147483647, -2147483648, "NaN", "Infinity", "", "../../x", "Hub",
            "Player", "Tower", "Spawner", "Space", ",", "Random", "<size=900>", [], {}, [{}], [[]], {"x": 1e38}])");
    MapRecords::World map = ReadMap(SampleMap(sample));
    // Most of its values would be those of rocks.
    map.standardActors.resize(3);
    Json record = Json::parse(MapRecords::World::ToJSON(map));
    for (int wounds = random.Int(1, 25); wounds > 0; --wounds) {
        // Gathered anew for each wound, since replacing a value destroys the parts that older
        // pointers lead to.
        std::vector<Json*> values;
        CollectValues(record, values);
        if (values.size() == 1)
            break;
        // Index 0, the root, is left out, so the record as a whole stays an object.
        Json& victim = *values[random.Int(1, int(values.size()))];
        // A value picked from the record is copied before the assignment, as it may contain the
        // victim or lie within it.
        victim = random.Float() < 0.8f ? random.Pick(poisons) : Json(*random.Pick(values));
    }
    WriteMap(map, "damaged");
    DataFolder& files = Game::Current()->files;
    files.Write("damaged/damaged.txt", record.dump());
    if (random.Float() < 0.85f)
        return;
    const std::vector<std::string> names = files.List("damaged");
    const std::string file = "damaged/" + random.Pick(names);
    std::string bytes = files.Read(file);
    // The mask is 1 to 127 and never 0, so the byte does change.
    random.Pick(bytes) ^= char(random.Int(1, 128));
    files.Write(file, bytes.substr(0, random.Float() < 0.5f ? bytes.size() : bytes.size() / 2));
}

class DamagedMaps : public testing::TestWithParam<int> {};

TEST_P(DamagedMaps, ArePlayedOrRefused) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    Random random{std::uint64_t(GetParam())};
    int played = 0;
    const int count = AskedForMany() ? 250 : 2;
    for (int number = 0; number < count; ++number) {
        SCOPED_TRACE(number);
        ann.game.Do([&] {
            const int sample = random.Int(1, SampleMaps + 1);
            WriteDamagedMap(sample, random);
            GoToWorld("WorldBuilder", ValueOf<GameType>(ReadMap(SampleMap(sample)).mainGameMode), "damaged");
        });
        // The new builder has to be seen at work first, or the next wait could be met by the map
        // before.
        ASSERT_TRUE(ann.Sees([] { return WorldBuilder::instance && !WorldBuilder::instance->worldLoaded; }));
        ASSERT_TRUE(ann.Sees([] { return IsWorldLoaded() || !WorldBuilder::instance; }));
        if (ann.Ask(IsWorldLoaded)) {
            ++played;
            ann.game.Do([] {
                TheDirector().gameStartCoolDown = 0;
                TheHub().StartGameBase();
            });
        }
        story.peers.Run(0.3f);
        ASSERT_THAT(ann.game.TakeErrors(), testing::IsEmpty());
    }
    // Of 250 maps at least 62 have to load; with a count of 2 the bound is 0.
    EXPECT_GE(played, count / 4) << "the damage is too great to try the builder";
}

INSTANTIATE_TEST_SUITE_P(Some, DamagedMaps, testing::Range(1, 5));

TEST(StrangersMap, HasNoTextThatAMenuCouldChokeOn) {
    const std::string endless(1 << 20, 'W');
    MapRecords::World map{
        .title = endless, .description = endless, .createdBy = endless, .allowedWeapons = {endless, "AK2"}};
    map.allowedWeapons.resize(100'000, "AK2");
    map.gameplayParameters.allowedUnits = map.allowedWeapons;
    TameMap(map);
    EXPECT_LT(MapRecords::World::ToJSON(map).size(), 10'000);
    EXPECT_EQ(map.allowedWeapons.at(1), "AK2");
    EXPECT_FALSE(map.gameplayParameters.allowedUnits.empty());
}

}  // namespace
