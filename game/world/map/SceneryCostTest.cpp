/*
 * Tries the limits of `SceneryCost` from both sides: the game's maps and what the editor allows
 * must fit, and masses of costly things must not. The helpers make up lists of things and count
 * how often a list fits. The last test goes the whole way, from a written map to the message in
 * the menu.
 */
#include "game/world/map/SceneryCost.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/physics/TriangleMesh.h"
#include "engine/scenery/Model.h"
#include "game/world/TestMap.h"

namespace {

// Half widths, so the land is 90 by 180 metres.
constexpr Vector2 SmallestLand{45, 90};

/// How often it could be added before it is too much, at most a hundred times.
int Margin(Vector2 land, const std::vector<MapRecords::WorldActor>& things) {
    const MapObjects& builder = *Template("Map")->Get<MapObjects>();
    SceneryCost cost(land);
    int times = 0;
    // A round counts only if the sum still fits after it, so 0 means that the list is too much by
    // itself. The cap ends the loop for lists that cost next to nothing.
    do
        for (const MapRecords::WorldActor& thing : things)
            builder.AddTo(cost, thing);
    while (!cost.IsTooMuch() && ++times < 100);
    return times;
}

std::vector<MapRecords::WorldActor> Things(const std::vector<std::string>& ids, std::size_t count,
                                           float scale = 1) {
    // A fixed seed, so that each run gets the same places and a failure can be repeated.
    Random random(1);
    std::vector<MapRecords::WorldActor> things;
    // Takes the ids in turn: 300 things of 8 ids make 38 of each of the first four and 37 of the
    // others.
    while (things.size() < count)
        things.push_back({.AddressableId = ids[things.size() % ids.size()],
                          .isAddressable = true,
                          .Position = {random.Float(-45, 45), 0, random.Float(-90, 90)},
                          .Rotation = {0, random.Float(0, 360), 0},
                          .Scale = Vector3::One * scale});
    return things;
}

/// As the editor lays them: none is longer than half of the land.
std::vector<MapRecords::WorldActor> Fitted(std::vector<MapRecords::WorldActor> things) {
    for (MapRecords::WorldActor& thing : things) {
        Bounds bounds;
        for (const Ref<Model>& model : PropOfMaps(thing.AddressableId)->GetAllBelow<Model>())
            for (const Vector3 corner : SurfaceOf(model->name)->Positions())
                bounds = bounds.Joined({corner, corner});
        const Vector3 size = bounds.Size();
        // Shrinks but doesn't enlarge: a model 90 metres long gets 45 / 90 = 0.5, while one of 20
        // metres is measured as 45 and keeps 1.
        thing.Scale = Vector3::One * (SmallestLand.x / std::max({size.x, size.z, SmallestLand.x}));
    }
    return things;
}

TEST(SceneryCost, LeavesRoomForHonestMapsAndNoneForThoseThatStopTheGame) {
    Story story;
    ReadyForWorlds(story).game.Do([] {
        for (const std::string& uid : MapsOfGame()) {
            const MapRecords::World map = ReadMap(uid);
            // Six times its own things must fit, so the limits can't be lowered to just above what
            // these maps need.
            EXPECT_GE(Margin(map.terrain.Limits(), map.standardActors), 6) << map.title;
        }
        // As many as the editor takes, of all that there is.
        std::vector<std::string> all;
        // Goes by the content itself, so a new prop is tested without being named here.
        for (const auto& [name, file] : Game::Current()->content.Templates())
            if (PropOfMaps(name))
                all.push_back(name);
        EXPECT_GE(Margin(SmallestLand, Fitted(Things(all, 900))), 1);

        // Every third of them moves, shoots or opens.
        const std::vector<std::string> busy{"WarpGate",
                                            "LootBox",
                                            "SK_ScaramarSpawner",
                                            "Minerals",
                                            "RideableTurretEditor_Networked",
                                            "P_E_Gate_Full_01Network",
                                            "DestroyableShieldWall",
                                            "Spaceship_Wall_Int_Door_AnimatedNetwork"};
        // Both lists go into the same sum: 300 busy things and 600 of any kind make the 900 of the
        // editor, which must not even be busy.
        SceneryCost cost(SmallestLand);
        // Adds the templates directly and not through `MapObjects`, so `isSolid` stays false and
        // models without colliders cover nothing.
        for (const MapRecords::WorldActor& thing : Things(busy, 300))
            cost.Add(*Template(thing.AddressableId), thing);
        for (const MapRecords::WorldActor& thing : Things(all, 600))
            cost.Add(*Template(thing.AddressableId), thing);
        EXPECT_FALSE(cost.IsTooMuch() || cost.IsBusy()) << cost.works;

        // The editor once took as many of each as there may be things, and such maps are still played.
        for (const std::string& name : busy) {
            // Of warp gates four are tried, of the others 900.
            const bool isGate = name == "WarpGate";
            SceneryCost older(SmallestLand);
            for (const MapRecords::WorldActor& thing : Things({name}, isGate ? 4 : 900))
                older.Add(*Template(name), thing);
            // Such a map may well be busy, so just `IsTooMuch` is asked; the message shows which
            // sum has grown.
            EXPECT_FALSE(older.IsTooMuch()) << name << ": " << older.parts << ", " << older.works;
        }

        // The scale of 50 lets walls cover the land many times over. The lists below it keep their
        // size and are refused for their sheer number.
        EXPECT_EQ(Margin(SmallestLand, Things({"Outpost wall"}, 2000, 50)), 0);
        EXPECT_EQ(Margin(SmallestLand, Things({"Ruin camp"}, 2000)), 0);
        EXPECT_EQ(Margin(SmallestLand, Things({"Leviathan"}, 2000)), 0);
        EXPECT_EQ(Margin(SmallestLand, Things({"Flypast"}, 500)), 0);
    });
}

TEST(Map, IsRefusedBeforeMoreIsBuiltThanAGameCanBear) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    // Fills a copy of a sample map, opens it as a match and waits until the player is back in the
    // menu with the message. The world's scene is entered first, so the refusal comes from there.
    const auto refuses = [&](const std::function<void(MapRecords::World & map)>& fill) {
        ann.game.Do([&] {
            MapRecords::World map = ReadMap(SampleMap(1));
            fill(map);
            WriteMap(map, "full");
            GoToWorld("WorldBuilder", GameType::Defense, "full");
        });
        return ann.Plays(
            "until scene is WorldBuilder \n until scene is MainMenu \n until shown \"too large\"");
    };
    EXPECT_TRUE(refuses([](auto& map) { map.standardActors = Things({"Ruin camp"}, 2000); }));
    // Only on maps they are solid.
    EXPECT_TRUE(refuses([](auto& map) { map.standardActors = Things({"Butte"}, 300); }));
    // What a stage has as targets is added up as well, not just `standardActors`.
    EXPECT_TRUE(refuses([](auto& map) { map.stages.front().Targets = Things({""}, 850); }));
}

}  // namespace
