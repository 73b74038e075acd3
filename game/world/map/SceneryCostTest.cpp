#include "game/world/map/SceneryCost.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "game/world/TestMap.h"

namespace {

constexpr Vector2 SmallestLand{45, 90};

/// How often it could be added before it is too much, at most a hundred times.
int Margin(Vector2 land, const std::vector<MapRecords::WorldActor>& things) {
    SceneryCost cost(land);
    int times = 0;
    do
        for (const MapRecords::WorldActor& thing : things)
            if (const Ref<SceneObject> prop = PropOfMaps(thing.AddressableId))
                cost.Add(*prop, thing);
    while (!cost.IsTooMuch() && ++times < 100);
    return times;
}

std::vector<MapRecords::WorldActor> Things(const std::vector<std::string>& ids, std::size_t count,
                                           float scale = 1) {
    Random random(1);
    std::vector<MapRecords::WorldActor> things;
    while (things.size() < count)
        things.push_back({.AddressableId = ids[things.size() % ids.size()],
                          .isAddressable = true,
                          .Position = {random.Float(-45, 45), 0, random.Float(-90, 90)},
                          .Rotation = {0, random.Float(0, 360), 0},
                          .Scale = Vector3::One * scale});
    return things;
}

TEST(SceneryCost, LeavesRoomForHonestMapsAndNoneForThoseThatStopTheGame) {
    Story story;
    ReadyForWorlds(story).game.Do([] {
        for (const std::string& uid : MapsOfGame()) {
            const MapRecords::World map = ReadMap(uid);
            EXPECT_GE(Margin(map.terrain.Limits(), map.standardActors), 6) << map.title;
        }
        // As many as the editor takes, of all that there is.
        std::vector<std::string> all;
        for (const auto& [name, file] : Game::Current()->content.Templates())
            if (PropOfMaps(name))
                all.push_back(name);
        EXPECT_GE(Margin(SmallestLand, Things(all, 900)), 1);

        EXPECT_EQ(Margin(SmallestLand, Things({"Outpost wall"}, 2000, 50)), 0);
        EXPECT_EQ(Margin(SmallestLand, Things({"Ruin camp"}, 2000)), 0);
        EXPECT_EQ(Margin(SmallestLand, Things({"Leviathan"}, 2000)), 0);
    });
}

TEST(Map, IsRefusedBeforeMoreIsBuiltThanAGameCanBear) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ann.game.Do([] {
        MapRecords::World map = ReadMap(SampleMap(1));
        map.standardActors = Things({"Ruin camp"}, 2000);
        WriteMap(map, "camps");
        GoToWorld("WorldBuilder", GameType::Defense, "camps");
    });
    EXPECT_TRUE(ann.Plays("until scene is MainMenu \n until shown \"too large\""));
}

}  // namespace
