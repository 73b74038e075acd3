/*
 * Plays maps as they come from NewMap, ShapeNewLand and ConvertOwnMap, to see that a match can
 * really take place on them. Some tests enter the world as a player and press Start; others only
 * compare records after a conversion. Maps are written to the player's folder first, because
 * entering a world and converting both begin from a stored map. The suites run over modes with new
 * maps, so a mode that gains them is tested without a change here, except in the last suite, which
 * names its modes.
 */
#include "game/editor/beginning/NewMap.h"

#include "engine/content/Templates.h"
#include "engine/data/Records.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/beginning/MapConversion.h"
#include "game/editor/beginning/NewLand.h"
#include "game/editor/draft/MapThings.h"
#include "game/editor/pages/Catalogue.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/TestMatch.h"
#include "game/world/TestLevel.h"
#include "game/world/TestMap.h"

namespace {

/// On ground, and on decks in space.
class NewMaps : public testing::TestWithParam<std::tuple<GameType, const char*>> {};

TEST_P(NewMaps, CanBePlayed) {
    using enum GameType;
    const auto [mode, biome] = GetParam();
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    // Made inside the player's game, as the folder and the nickname are those of the player. Only
    // the id comes out, and the world is then entered by it.
    const std::string uid = ann.Ask([&] {
        MapRecords::World map = NewMap(mode, "Valley; north", biome);
        // ShapeNewLand returns the record with its pictures, so this one call stores the whole
        // map.
        PlaceForOwnMap(map.UID)(ShapeNewLand(map, 1));
        EXPECT_EQ(map.mainGameMode, NameOf(mode));
        return map.UID;
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", mode, uid));
    // Those two have gates that nobody starts at, or that are only there on harder difficulties.
    if (mode != Domination && mode != Supremacy)
        ann.game.Do(ExpectStagesToBePlayable);
    // Decks have no slopes for scenery to hang over.
    if (biome != std::string("Space"))
        ann.game.Do([] { ExpectNoneToOverhang(*WorldBuilder::instance->standardRoot, 1); });
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    // In these two modes the test doesn't wait for aliens. In the others one has to appear in
    // time, which shows that the waves find their starts.
    if (mode != Supremacy && mode != CaptureTheFlag)
        EXPECT_TRUE(ann.Sees([] { return !TheDirector().aliveEnemies.empty(); }, 60));
}

class FullMaps : public testing::TestWithParam<GameType> {};

// Puts everything that the catalogue offers for a mode into each stage, then checks two things:
// that taking the things out and putting them back leaves the record as it was, and that such a
// map still starts.
TEST_P(FullMaps, WithAllThatCanBeBuiltInEveryStageAreTheSameOnTheTableAndCanBeStarted) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    const std::string uid = ann.Ask([] {
        MapRecords::World map = NewMap(GetParam(), "Full", "Desert");
        std::vector<MapThing> things = TakeThings(map);
        int number = 0;
        for (std::size_t stage = 0; stage < map.stages.size(); ++stage)
            for (const Catalogue::Entry& entry : Template("Catalogue")->Get<Catalogue>()->entries) {
                // Another starting place or gate would have to be reached, and the scenery has no stage.
                using enum MapThing::List;
                const MapThing::List list = entry.thing.list;
                const bool isScenery = list == StandardActors || list == NetworkActors;
                // An entry without modes is for all of them. Scenery goes in with the first stage
                // only, or it would be there once for each stage.
                if (!entry.isOffered || list == Targets || list == EnemySpawns || (isScenery && stage > 0) ||
                    (!entry.modes.empty() && !Contains(entry.modes, map.mainGameMode)))
                    continue;
                MapThing thing = entry.thing;
                thing.stage = int(stage);
                // Catalogue entries are patterns used again in each stage, so every copy needs an
                // id of its own.
                thing.actor.UID = "thing" + std::to_string(++number);
                thing.actor.AddressableId = entry.id;
                thing.actor.Scale = Vector3::One;
                // An entry without a look is placed as a prop, by the name it has in the
                // catalogue.
                if (entry.look.empty()) {
                    thing.actor.isAddressable = true;
                    thing.actor.Type = "Prop";
                }
                // In rows at the eastern edge.
                thing.actor.Position = {map.terrain.Limits().x - 3 - float(number / 40), 0,
                                        float(number % 40) * 4 - 80};
                things.push_back(thing);
            }
        PutThings(map, things);
        // Places are numbered in the order in which they lie in the record.
        PutThings(map, TakeThings(map));
        // The first round has settled the numbers, so from here on another round must change
        // nothing.
        const std::string before = MapRecords::World::ToJSON(map);
        PutThings(map, TakeThings(map));
        EXPECT_EQ(MapRecords::World::ToJSON(map), before);
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", before}});
        return map.UID;
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GetParam(), uid));
    // Waiting on after the start lets faults show that only come up once the match is running.
    EXPECT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 5"));
}

INSTANTIATE_TEST_SUITE_P(OfEachMode, FullMaps, testing::ValuesIn(ModesThat(&ModeTraits::hasNewMaps)),
                         [](const auto& mode) { return std::string(NameOf(mode.param)); });

// Each mode once on ground and once on a deck, since ShapeNewLand goes different ways for them.
INSTANTIATE_TEST_SUITE_P(OfEachMode, NewMaps,
                         testing::Combine(testing::ValuesIn(ModesThat(&ModeTraits::hasNewMaps)),
                                          testing::Values("Snow", "Space")),
                         [](const auto& test) {
                             // Joins mode and biome to a name such as ConquerInSpace, which tells
                             // in the results what failed.
                             return std::string(NameOf(std::get<0>(test.param))) + "In" +
                                    std::get<1>(test.param);
                         });

// Tries the same map three times: as it began, with one more alien start, and with one wave less.
// Either change must be enough to let aliens in.
TEST(TriedMaps, OnWhichPlayersFightEachOtherHaveAliensOnceSomebodyWantsThem) {
    Story story;
    ReadyForWorlds(story).game.Do([] {
        MapRecords::World map = NewMap(GameType::CaptureTheFlag, "Valley", "Desert");
        PlayOwnMap(map);
        EXPECT_FALSE(AppSettings::instance->allowPvPAliens);
        // A reference into the map, so that the changes below reach the record that is played.
        std::vector<MapRecords::WorldSpawnPoint>& starts =
            map.stages.front().AttackGroups.front().EnemySpawns;
        starts.push_back(starts.front());
        PlayOwnMap(map);
        EXPECT_TRUE(AppSettings::instance->allowPvPAliens);
        // Takes the added start away again, so that the last try depends on the waves alone.
        starts.pop_back();
        map.stages.front().Waves.waves.pop_back();
        PlayOwnMap(map);
        EXPECT_TRUE(AppSettings::instance->allowPvPAliens);
    });
}

// Converts one map through all modes in a row, so that anything an earlier mode leaves behind
// shows up in a later one.
TEST(MapConversion, KeepsTheLandAndGivesItAllThatAMatchOfTheOtherModeNeeds) {
    Story story;
    ReadyForWorlds(story).game.Do([] {
        MapRecords::World map = NewMap(GameType::Conquer, "Valley", "Desert");
        PlaceForOwnMap(map.UID)(ShapeNewLand(map, 1));
        for (const GameType mode : ModesThat(&ModeTraits::hasNewMaps)) {
            SCOPED_TRACE(std::string(NameOf(mode)));
            ConvertOwnMap(map.UID, mode);
            const MapRecords::World converted = ReadMap(map.UID);
            EXPECT_EQ(converted.mainGameMode, NameOf(mode));
            // An empty text means that no reason was found.
            EXPECT_EQ(WhyUnplayable(converted), "");
            // The record in map is still the one from before the first conversion, so scenery may
            // not drift over several of them either.
            EXPECT_EQ(ToJson(converted.standardActors), ToJson(map.standardActors));
            // Nests must go when the mode is left, and come with it when it is entered.
            const bool hasNests =
                FindIn(converted.networkActors, &MapRecords::WorldActor::Type, std::string("Spawner"));
            EXPECT_EQ(hasNests, mode == GameType::Conquer);
            for (const MapRecords::WorldStage& stage : converted.stages)
                for (const MapRecords::WorldActor& gate : stage.Targets) {
                    // The valley lies 2 m above the lowest ground.
                    EXPECT_GT(gate.Position.y, 1.5f);
                    EXPECT_LT(std::abs(gate.Position.x), map.terrain.Limits().x);
                }
        }
    });
}

// Room differs from land to land, so three biomes with three seeds each are taken through all
// modes. Space is left out, as its things are not moved to find ground.
TEST(MapConversion, KeepsAliensApartFromWherePlayersStart) {
    Story story;
    ReadyForWorlds(story).game.Do([] {
        for (const char* biome : {"Desert", "Snow", "Zephyr"})
            for (const int land : {1, 2, 3}) {
                MapRecords::World map = NewMap(GameType::Defense, "Valley", biome);
                PlaceForOwnMap(map.UID)(ShapeNewLand(map, unsigned(land)));
                for (const GameType mode : ModesThat(&ModeTraits::hasNewMaps)) {
                    ConvertOwnMap(map.UID, mode);
                    std::vector<Vector3> players, aliens;
                    // The record is read into map, which outlives the loop over its things.
                    for (const MapThing& thing : TakeThings(map = ReadMap(map.UID)))
                        if (thing.list == MapThing::List::PlayerSpawns)
                            players.push_back(thing.actor.Position);
                        else if (thing.list == MapThing::List::EnemySpawns)
                            aliens.push_back(thing.actor.Position);
                    for (const Vector3 player : players)
                        for (const Vector3 alien : aliens)
                            EXPECT_GT((player - alien).Flat().Length(), 5)
                                << biome << " " << land << " as " << NameOf(mode);
                }
            }
    });
}

class ConvertedMaps : public testing::TestWithParam<std::tuple<GameType, const char*>> {};

// Casts eight rays down on a circle around the place, each from 50 m above it to 50 m below. A
// hole fails as well, since the ray then hits nothing. The circle of 5 m is smaller than the 7 m
// that a conversion looks at around a gate.
void ExpectLevelGround(Vector3 middle) {
    constexpr float Radius = 5;
    for (int turn = 0; turn < 360; turn += 45) {
        const Vector3 beside = middle + Quaternion::Euler(0, float(turn), 0) * Vector3{0, 0, Radius};
        // Only the ground layer counts, or a rock or wall would be taken for a step in the land.
        const auto ground =
            physics->Ray(beside + Vector3::Up * 50, -Vector3::Up, 100, LayersNamed({"Ground"}));
        EXPECT_TRUE(ground && std::abs(ground->point.y - middle.y) < 1);
    }
}

// The land was shaped around the ways of Conquer, so the gates of the other mode can fall among
// hills and rocks. This looks at the ground in the loaded world, while the tests above look at the
// record.
TEST_P(ConvertedMaps, CanBePlayedWhereTheirLandHadNoRoom) {
    const auto [mode, biome] = GetParam();
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    const std::string uid = ann.Ask([&] {
        MapRecords::World map = NewMap(GameType::Conquer, "Valley", biome);
        PlaceForOwnMap(map.UID)(ShapeNewLand(map, 1));
        // Reads and writes the stored map; the local record is used for its id only.
        ConvertOwnMap(map.UID, mode);
        return map.UID;
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", mode, uid));
    ann.game.Do([&] {
        ExpectStagesToBePlayable();
        // Inactive stages are included, so that gates of stages not yet in play are checked too.
        for (const Ref<StageConfig>& stage : FindAll<StageConfig>(Inactive::Include))
            if (biome != std::string("Space"))
                ExpectLevelGround(stage->mainBase->transform.Position());
    });
}

// Two modes, each on ground, where the conversion searches for level places, and in space, where
// it lays deck.
INSTANTIATE_TEST_SUITE_P(OnGroundAndOnDecks, ConvertedMaps,
                         testing::Combine(testing::Values(GameType::Protect, GameType::CaptureTheFlag),
                                          testing::Values("Desert", "Space")),
                         [](const auto& test) {
                             return std::string(NameOf(std::get<0>(test.param))) + "In" +
                                    std::get<1>(test.param);
                         });

}  // namespace
