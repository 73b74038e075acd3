/*
 * Lets a scripted player enter generated worlds, then checks inside her game what was made. Where
 * a test needs a map of its own, it writes the record first and enters by the same uid. The
 * helpers at the top hold the checks that several tests share: closed rooms, rising difficulty,
 * and land on which units find their way. The parameterised tests repeat them for a range of
 * seeds, so that a layout which fails can be made again from its number.
 */
#include <set>

#include "engine/scenery/Lamp.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/match/TestMatch.h"
#include "game/match/volumes/EndVolumeController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"
#include "game/world/TestLevel.h"
#include "game/world/TestMap.h"
#include "game/world/generator/DungeonGenerator.h"
#include "game/world/generator/DungeonRoom.h"
#include "game/world/generator/DungeonSeal.h"
#include "game/world/generator/WorldGenerator.h"
#include "game/world/map/MapSky.h"

namespace {

/// Wherever the walls let somebody go who walks, or flies through the doors, there is a floor.
void ExpectRoomsToBeClosed(Vector3 start) {
    // Floods a grid of one metre from the start, once at the height of somebody walking and once
    // at that of a flyer.
    const LayerMask solid = LayersNamed({"Default", "Ground", "NotWalkable"});
    for (const float height : {1.2f, 4.0f}) {
        // Serves as the queue and as the result: the loop below goes by index because the list
        // grows while it runs.
        std::vector<std::pair<int, int>> reached{{0, 0}};
        std::set<std::pair<int, int>> seen{reached[0]};
        for (std::size_t i = 0; i < reached.size(); ++i) {
            // A copy, not a reference, as push_back below may move the list's elements.
            const auto [x, z] = reached[i];
            const Vector3 place = start + Vector3{float(x), height, float(z)};
            // The ray ends one metre below the start's height, so floors may lie a little lower.
            // The first place without ground ends the helper, which also keeps the flood from
            // running on outside.
            ASSERT_TRUE(physics->Ray(place, -Vector3::Up, height + 1, LayersNamed({"Ground"})))
                << "One gets out of the wreck to " << place.x << ", " << place.z;
            // A ball of 0.3 metres has to get through, so gaps narrower than 0.6 count as closed.
            // A blocked neighbour isn't marked as seen, since it may still be reached from another
            // side.
            for (const auto& [east, north] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}})
                if (!seen.contains({x + east, z + north}) &&
                    !physics->SphereCast(place, 0.3f, {float(east), 0, float(north)}, 1, solid,
                                         Triggers::Skip)) {
                    reached.push_back({x + east, z + north});
                    seen.insert(reached.back());
                }
        }
        // One cell is a square metre. Without this, a door that wrongly stays shut would pass, as
        // a flood that is stuck in the first room finds no hole.
        EXPECT_GT(reached.size(), 2000u) << "not all rooms were entered";
    }
}

void ExpectEachDifficultyToBeHarder(const MapRecords::World& world) {
    using enum MatchSettings::Difficulty;
    // Below zero, so that the easiest may have no bonus at all. From there on each must be greater
    // than the one before; equal ones fail.
    float before = -1;
    for (const MatchSettings::Difficulty difficulty : {Easy, Normal, Hard, Insane}) {
        const Wave wave = world.WavesOf(world.stages.at(0), difficulty).waves.at(0);
        EXPECT_GT(wave.damageBonus, before) << NameOf(difficulty);
        before = wave.damageBonus;
    }
}

/// All that may be played on lets units reach the gate, and nobody leave or be trapped.
void ExpectSoundLand(const WorldBuilder& builder) {
    // Goes from the land to its use: first what stands on it and where it ends, then the ways from
    // the players' side and from the nests to the gate.
    ExpectStagesToBePlayable();
    ExpectNobodyToLeave(builder.currentWorld.terrain.Limits() * 2);
    ExpectNoneToFloat(*builder.object.FindChild("Rocks"), builder.currentWorld.terrain.Limits());
    ExpectNoneToOverhang(*builder.object.FindChild("Rocks"));
    ExpectNoneToGrowInWalls(*builder.object.FindChild("Rocks"));
    const Vector3 gate = TheDirector().target->transform.Position();
    ExpectWay(*builder.gameUI, *TheDirector().target);
    // Nests that are switched off count too, as they may be used later in the match.
    for (const Ref<AlienSpawner>& nest : FindAll<AlienSpawner>(Inactive::Include)) {
        EXPECT_GT(Distance(nest->transform.Position(), gate), 70);
        ExpectWay(nest->object, *TheDirector().target, "Large");
    }
}

// The parameter is the seed that the world is generated from.
class Seed : public testing::TestWithParam<int> {};

TEST_P(Seed, MakesSoundLand) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ASSERT_TRUE(EntersWorld(ann, "Frontier", GameType::Conquer, "", GetParam()));
    ann.game.Do([] {
        const WorldBuilder& builder = *WorldBuilder::instance;
        EXPECT_EQ(builder.currentWorld.terrain.size, 2) << "The record asks for it, whatever is drawn";
        ExpectEachDifficultyToBeHarder(builder.currentWorld);
        ExpectSoundLand(builder);
    });
}

TEST_P(Seed, MakesASoundWreck) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ASSERT_TRUE(EntersWorld(ann, "Derelict", GameType::Roguelite, "", GetParam()));
    // Until then its doors are closed.
    ASSERT_TRUE(ann.Plays("press Start \n wait 0.5"));
    ann.game.Do([] {
        const std::vector<Ref<DungeonRoom>>& rooms = FindFirst<DungeonGenerator>()->Rooms();
        // Ends the checks here if it fails, since the loop below indexes ten rooms.
        ASSERT_EQ(rooms.size(), 10u);
        // Shows that the rooms are listed in the order of their indices, and that no earlier room
        // claims the place of a later one's trigger.
        for (int i = 0; i < 10; ++i)
            EXPECT_EQ(FindFirst<DungeonGenerator>()->FindRoom(rooms[i]->trigger->transform.Position()), i);
        // One way to the last room's lairs leads through the whole chain, so it proves that the
        // doors between line up.
        for (const Ref<SceneObject>& start : TheHub().playerSpawnLocationsA)
            ExpectWay(*start, *rooms.back()->spawnPoints.at(0));
        // The other direction, for small and large units. Rooms without lairs add nothing here.
        for (const Ref<DungeonRoom>& room : rooms)
            for (const Ref<SceneObject>& lair : room->spawnPoints)
                for (const char* kind : {"", "Large"})
                    ExpectWay(*lair, *TheHub().playerSpawnLocationsA.at(0), kind);
        ExpectRoomsToBeClosed(TheHub().playerSpawnLocationsA.at(0)->transform.Position());
        const Vector3 door = rooms.back()->exit->transform.Position();
        EXPECT_TRUE(FindFirst<EndVolumeController>()->Holds(door + Vector3::Up * 1.7f))
            << "Whoever stands at the pod should have won.";
    });
    // Players count rooms from 1, FindRoom from 0.
    EXPECT_TRUE(ann.Plays("until shown \"Room 1 / 10\""));
}

// Stands the player two metres before a sealed door and lets her teleport at it twice, with the
// barrier on and then off.
TEST(Generator, LetsPlayersTeleportInTheWreckButThroughNoClosedDoor) {
    constexpr float Before = 2;
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset);
    ASSERT_TRUE(ann.Sees([] { return network->Room().IsMaster(); }));
    ann.game.Do([] { AppSettings::instance->locomotionType = AppSettings::LocomotionType::Teleport; });
    ASSERT_TRUE(EntersWorld(ann, "Derelict", GameType::Roguelite, ""));
    // Measures in the door's own axes, where z is negative before it and positive behind. A way of
    // 0 leaves her at -2, one of 4.3 takes her to 2.3, through the door; half a metre either way
    // is accepted.
    const auto expect = [&](bool isClosed, float way) {
        ann.game.Do([&] { FindFirst<DungeonSeal>()->barrier->SetActive(isClosed); });
        ASSERT_TRUE(ann.Plays("hand right 0.2,-0.4,0.3 15,0,0 \n tap RightUpper 0.2 \n wait 0.3"));
        EXPECT_NEAR(ann.Ask([] {
            const Transform& door = FindFirst<DungeonSeal>()->transform;
            return door.PointToLocal(RigTravel::Feet(*ZelvorPlayerController::instance)).z;
        }),
                    way - Before, 0.5f);
    };
    ann.game.Do([] {
        // Otherwise the seal's next look, at most a quarter second later, would set the barrier by
        // the state of the match and undo what the test sets.
        FindFirst<DungeonSeal>()->SetEnabled(false);
        const Transform& door = FindFirst<DungeonSeal>()->transform;
        RigTravel::StandFacing(*ZelvorPlayerController::instance, door.Position() - door.Forward() * Before,
                               door.Rotation());
    });
    // The closed door comes first: she doesn't move, so the second try starts from the same spot.
    expect(true, 0);
    EXPECT_TRUE(ann.Plays("expect shown \"PATH BLOCKED\""));
    expect(false, 4.3f);
}

// The end of the range is left out: seeds 1 and 2, or 1 to 20 when many are asked for.
INSTANTIATE_TEST_SUITE_P(Some, Seed, testing::Range(1, AskedForMany() ? 21 : 3));

struct Land {
    const char *biome, *name;

    // GoogleTest finds this by its name and prints the land in failures instead of the struct's
    // bytes.
    friend void PrintTo(const Land& land, std::ostream* out) { *out << land.name; }
};

/// All lands but the frontier, which `Seed` has.
class OtherLand : public testing::TestWithParam<std::tuple<Land, int>> {};

TEST_P(OtherLand, IsSound) {
    const auto& [land, seed] = GetParam();
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    // Has to be written before she enters, since the world is looked up by this uid.
    ann.game.Do([&] {
        WriteMap({.title = land.name,
                  .mainGameMode = "Conquer",
                  .isProcedural = true,
                  .terrain = {.size = 2},
                  .environment = {.skyBoxName = "Sky_Cedar", .biome = land.biome, .land = land.name}},
                 "OTHER");
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::Conquer, "OTHER", seed));
    ann.game.Do([] { ExpectSoundLand(*WorldBuilder::instance); });
}

// Combines each land with each seed: 5 tests with seed 1 alone, or 100 with 20 seeds.
INSTANTIATE_TEST_SUITE_P(
    Each, OtherLand,
    testing::Combine(testing::Values(Land{"Desert", "Dry maze"}, Land{"Snow", "Silent snow"},
                                     Land{"Zephyr", "Old ways"}, Land{"Zephyr", "Ash gardens"},
                                     Land{"Zephyr", "Brood lands"}),
                     testing::Range(1, AskedForMany() ? 21 : 2)));

TEST(Generator, DrawsAnewForEachMatch) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ASSERT_TRUE(EntersWorld(ann, "Derelict", GameType::Roguelite, ""));
    // Looks the generator up at each call, since reloading the level replaces it.
    const auto seed = [] { return FindFirst<WorldGenerator>()->Seed; };
    const int first = ann.Ask(seed);
    EXPECT_NE(first, 0);
    ann.game.Do([] { CoreSceneLoader::instance->ReloadCurrentLevel(); });
    // Asks first whether the world is loaded, as there may be no generator to read the seed from
    // until then.
    EXPECT_TRUE(ann.Sees([&] { return IsWorldLoaded() && seed() != first; }));
}

TEST(Generator, KeepsWhatTheRecordOfAMapSaysOfItself) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    // Two maps in one story, so that anything kept from the first would show in the second.
    for (const auto& [biome, land] :
         {std::pair<std::string, std::string>{"Snow", "Silent snow"}, {"Zephyr", "Brood lands"}}) {
        const std::string uid = "GAL-" + biome;
        ann.game.Do([&] {
            WriteMap({.title = "Far " + biome,
                      .mainGameMode = "Conquer",
                      .isProcedural = true,
                      .status = 1,
                      .createdBy = "Ann",
                      .environment = {.skyBoxName = "Sky_Cedar", .biome = biome, .land = land}},
                     uid);
        });
        ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::Conquer, uid, 1));
        ann.game.Do([&] {
            const MapRecords::World& world = WorldBuilder::instance->currentWorld;
            EXPECT_EQ(world.environment.biome, biome);
            EXPECT_EQ(world.environment.land, land);
            EXPECT_EQ(world.UID, uid) << "or a win completes no mission";
            EXPECT_EQ(TheHub().leaderBoardId, uid);
            EXPECT_EQ(world.status, 1) << "or a win pays nothing";
            EXPECT_EQ(world.title, "Far " + biome);
            EXPECT_EQ(world.createdBy, "Ann");
        });
    }
}

TEST(Generator, GivesRoomsTheLightOfTheirSkyEvenOfOneAmongSeveral) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    const std::string uid = "CINDERS";
    ann.game.Do([&] {
        // Names the same sky twice: whichever is picked, the name expected below is known, while
        // the list still has to be taken apart.
        WriteMap({.title = "Cinders",
                  .mainGameMode = "Roguelite",
                  .dungeonProcedural = true,
                  .stages = {{.StageName = "Stage 0"}},
                  .environment = {.skyBoxName = "Sky_Cinder,Sky_Cinder", .biome = "Space"}},
                 uid);
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::Roguelite, uid, 1));
    ann.game.Do([] {
        const WorldBuilder& builder = *WorldBuilder::instance;
        EXPECT_EQ(builder.Sky()->Name(), "Sky_Cinder(Clone)");
        const Colour warm = builder.Sky()->Get<MapSky>()->roomLight;
        const std::vector<Ref<Lamp>> lamps = FindFirst<DungeonGenerator>()->object.GetAllBelow<Lamp>();
        // Exact equality will do, as WarmLights assigns the colour unchanged. One lamp is enough,
        // since those that weren't cool keep their own.
        EXPECT_GT(std::ranges::count(lamps, warm, [](const Ref<Lamp>& lamp) { return lamp->colour; }), 0);
    });
}

TEST(Generator, LetsPlayersBoardAWreckWhereItsSkySays) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    for (const std::string sky : {"Sky_Cinder", "Sky_Orbit2"}) {
        // Cuts off the four characters of "Sky_", which gives the uids Cinder and Orbit2.
        const std::string uid = sky.substr(4);
        ann.game.Do([&] {
            WriteMap({.title = "Hulk",
                      .mainGameMode = "Roguelite",
                      .dungeonProcedural = true,
                      .stages = {{.StageName = "Stage 0"}},
                      .environment = {.skyBoxName = sky, .biome = "Space"}},
                     uid);
        });
        ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::Roguelite, uid, 1));
        // The seals are closed until the match starts, and would hold up the flood of
        // ExpectRoomsToBeClosed in the first room.
        ASSERT_TRUE(ann.Plays("press Start \n wait 0.5"));
        ann.game.Do([] {
            const std::vector<Ref<DungeonRoom>>& rooms = FindFirst<DungeonGenerator>()->Rooms();
            // Rooms are copies of templates and carry "(Clone)" behind the template's name.
            EXPECT_EQ(rooms.front()->object.Name(),
                      WorldBuilder::instance->Sky()->Get<MapSky>()->firstRoom->Name() + "(Clone)");
            const Ref<SceneObject> start = TheHub().playerSpawnLocationsA.at(0);
            ExpectWay(*start, *rooms.back()->spawnPoints.at(0));
            ExpectRoomsToBeClosed(start->transform.Position());
        });
    }
}

TEST(Generator, TakesThePlaceOfTheNextMapWhenAsked) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    // Set once, before both rounds: the first entry uses it up, and the second gets the map as
    // recorded.
    ann.game.Do([] { *CoreSceneLoader::ProceduralLevel = true; });
    for (const bool isGenerated : {true, false}) {
        ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::Defense, SampleMap(1)));
        ann.game.Do([&] {
            EXPECT_EQ(WorldBuilder::instance->currentWorld.isProcedural, isGenerated);
            // A generated world turns the Defense that was asked for into Conquer; the recorded
            // map keeps it.
            EXPECT_EQ(AppSettings::instance->gameType, isGenerated ? GameType::Conquer : GameType::Defense);
            EXPECT_TRUE(TheDirector().target);
        });
    }
}

}  // namespace
