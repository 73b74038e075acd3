/*
 * Tests the way from a map's record to a playable level by running the real game under a scripted
 * player. A test makes a Story, lets ReadyForWorlds wait until the player is master of a room,
 * since GoToWorld writes that room's properties, and enters a map with EntersWorld. Checks and
 * changes go through Do and Ask, which run code inside that player's game. Altered maps start as a
 * sample that is read, changed in memory and written under a new id before the room goes there.
 * Tests that loop over cases keep one Story, so an earlier case's files are still there for the
 * next.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/scenery/Surroundings.h"
#include "game/FirstScene.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/rewards/AlienArtifact.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/TestMatch.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/results/PlayedLevel.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/world/TestLevel.h"
#include "game/world/TestMap.h"
#include "game/world/map/EditorDoorController.h"

namespace {

using World = MapRecords::World;
using WorldSpawnPoint = MapRecords::WorldSpawnPoint;

// Polled after a refused map, until the trip that TurnBack begins is over. While a scene is still
// loading, the name of the active one isn't asked for.
bool IsBackInMenu() {
    return !network->IsLoadingScene() && Game::Current()->scenes.Active().Name() == "MainMenu";
}

TEST(Map, BecomesALevelThatCanBeWon) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    // An ASSERT, because the checks below dereference WorldBuilder::instance and what the map has
    // put into the level.
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::Defense, SampleMap(1)));
    ann.game.Do([] {
        ExpectStagesToBePlayable();
        ExpectNobodyToLeave({90, 180});
        ExpectNoneToFloat(*WorldBuilder::instance->standardRoot);
        EXPECT_EQ(TheDirector().target, FindByName("gate-0-0"));
        EXPECT_TRUE(FindByName("minerals-0")->Get<MineralSource>());
        EXPECT_TRUE(FindByName("crate")->Get<DropshipParachute>()->landed);
        EXPECT_TRUE(FindByName("field"));
        EXPECT_EQ(FindAll<AlienArtifact>().size(), 1u);
        EXPECT_TRUE(FindByPath("/Stage 0/Drop Points/Way point 1"));
        // The map came by its id and not from currentWorldJsonFileOverride, so BuildWorld takes
        // the board from the map's own UID and ignores any leaderBoardId in the record.
        EXPECT_EQ(TheHub().leaderBoardId, SampleMap(1));
        EXPECT_TRUE(WorldBuilder::instance->Minimap());

        // The waves must follow the difficulty even after the map is built. Once Easy is among the
        // room's properties and the hub has read them, the first wave drops from 4 enemies to 2.
        EXPECT_EQ(TheDirector().waves.at(0).enemiesToSpawn, 4);
        network->Client().SetRoomProperties({RoomKeys::Difficulty.Is(AppSettings::Difficulty::Easy)});
        TheHub().GetRoomPropertiesBase();
        EXPECT_EQ(TheDirector().waves.at(0).enemiesToSpawn, 2);
    });
    ASSERT_TRUE(ann.Plays("press Start \n draw \n patience 200 \n fight until state is GameEnded"));
    // That the match has ended doesn't say who won it, so the win is asked for separately.
    EXPECT_TRUE(ann.Ask([] { return TheHub().LastGameWon; }));
}

TEST(Map, LetsNobodyStartUnderTheGround) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ann.game.Do([] {
        World map = ReadMap(SampleMap(1));
        // Twenty metres is too deep for the short rays of OutOfGround. With the ground at 0 and a
        // start at -20, the first ray covers -19.7 to -23 and FloorNear covers -18.5 to -23, and
        // both miss it. The last ray falls from 300 m above the start, at 280, down to -20 and
        // finds the ground on its way.
        map.startPoint.Position.y -= 20;
        // LiftStarts treats the starts of the stages apart from the map's own start point, so both
        // kinds are sunk here.
        for (WorldSpawnPoint& start : map.stages[0].PlayerSpawns)
            start.Position.y -= 20;
        WriteMap(map, "deep");
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::Defense, "deep"));
    ann.game.Do(ExpectStagesToBePlayable);
    // The wait gives a start without a floor beneath it time to do harm before the health is
    // looked at.
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n wait 5 \n expect health > 0"));
}

// GoogleTest calls this while it registers the tests, before any Story exists. It therefore reads
// the disk directly, from the path compiled in as CONTENT_FOLDER, and not through a game's
// content. Each entry there counts as a map, and its name as the id.
std::vector<std::string> MapsInContent() {
    std::vector<std::string> ids;
    for (const auto& folder : std::filesystem::directory_iterator(CONTENT_FOLDER "/maps"))
        ids.push_back(folder.path().filename());
    // A directory_iterator gives its entries in no particular order; sorted, the tests run in the
    // same order everywhere.
    std::ranges::sort(ids);
    return ids;
}

// The parameter is the id of a map. With a test for each map, a failed ASSERT ends the checks of
// that map and leaves the others to run.
class MapOfTheGame : public testing::TestWithParam<std::string> {};

TEST_P(MapOfTheGame, IsSound) {
    const std::string& uid = GetParam();
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    const World map = ann.Ask([&] { return ReadMap(uid); });
    EXPECT_GE(map.status, 1) << "a win would pay nothing";
    EXPECT_TRUE(ann.Ask([&] { return bool(ReadMapPicture(uid, map.terrain.thumbnailFileName)); }));
    // The map is played in the mode that its own record names, as ReadRecord does for a game that
    // starts in a map.
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", ValueOf<GameType>(map.mainGameMode), uid));
    ann.game.Do([&] {
        const WorldBuilder& builder = *WorldBuilder::instance;
        EXPECT_TRUE(builder.Minimap());
        // This leaves just the lambda. A map with a generated dungeon has been entered and has its
        // minimap by now, but the checks of ground, props and stages below are not made for it.
        if (map.dungeonProcedural)
            return;
        // Limits reach from the middle of the ground to its edge, which is also how minimapReach
        // takes them, so twice that spans the whole ground.
        ExpectNobodyToLeave(builder.currentWorld.terrain.Limits() * 2);
        ExpectThickThingsToBeSolid(*builder.standardRoot);
        if (map.mainGameMode != "DeathMatch")
            ExpectStagesToBePlayable();
    });
}

INSTANTIATE_TEST_SUITE_P(Each, MapOfTheGame, testing::ValuesIn(MapsInContent()), [](const auto& map) {
    std::string name = map.param;
    // GoogleTest allows no dashes in the name of a test, so "5a3b1e00-0000" becomes
    // "5a3b1e000000". The names must stay unique, so two ids may not differ in their dashes alone.
    std::erase(name, '-');
    return name;
});

TEST(Map, EachModeWithStagesGetsThemAndBegins) {
    using enum GameType;
    // The rows that give no protectedName and mission leave both null, and the checks for them are
    // skipped below.
    const struct {
        int sample;
        GameType mode;
        std::size_t stages;
        const char *protectedName, *mission;
    } cases[] = {{2, Protect, 4, "Collector(Clone)", "BasesMission"},
                 {4, Protect, 4, "PayloadBaseObject(Clone)", "PayloadMission"},
                 {5, Domination, 4},
                 {10, Supremacy, 3},
                 {11, Survival, 4}};
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    for (const auto& one : cases) {
        SCOPED_TRACE(one.sample);
        // The room goes straight from one level into the next, so each case also shows that
        // nothing left from the last one hinders a new map.
        ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", one.mode, SampleMap(one.sample)));
        ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
        if (one.mode != Supremacy)
            EXPECT_TRUE(ann.Sees([] { return !TheDirector().aliveEnemies.empty(); }, 60));
        ann.game.Do([&] {
            // In all of these modes the stages are read from GameControllerProtect, so the hub's
            // object must carry one even when the mode isn't Protect.
            const GameControllerProtect& protect = *TheHub().object.Get<GameControllerProtect>();
            EXPECT_EQ(protect.stages.size(), one.stages);
            if (one.protectedName) {
                EXPECT_EQ(protect.actorToProtect->Name(), one.protectedName);
                EXPECT_EQ(PlayedMission(), LocalizationManager::GetText(one.mission));
            }
            // Who plays Domination alone has fewer gates.
            for (const Ref<StageConfig>& stage : protect.stages)
                if (one.mode != Domination || stage->mainBase)
                    ExpectAttackersToArrive(stage->attackGroups, stage->mainBase);
        });
    }
}

TEST(Map, ItsSkiesAndLandscapesAreFoundByName) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::DeathMatch, SampleMap(7)));
    ann.game.Do([] {
        WorldBuilder& builder = *WorldBuilder::instance;
        const auto fog = [] { return FindFirst<Surroundings>()->fog; };
        for (const std::string& name : builder.skies) {
            builder.SetSkybox(name);
            EXPECT_EQ(builder.Sky()->Name(), name + "(Clone)");
        }
        // Names parted by commas are a choice, of which SetSkybox takes one. Either will do here.
        builder.SetSkybox("Sky_Fire,Sky_Cedar");
        EXPECT_THAT(builder.Sky()->Name(), testing::AnyOf("Sky_Fire(Clone)", "Sky_Cedar(Clone)"));
        builder.SetSkybox("Sky_QuantumArid");
        const float arid = fog();
        // This names something that is no sky. SetSkybox must not create it: Sky_Titan appears
        // instead, and the fog is the same as under the sky before.
        builder.SetSkybox("Player rig");
        EXPECT_EQ(builder.Sky()->Name(), "Sky_Titan(Clone)");
        EXPECT_EQ(fog(), arid);
        // The record's density is read when a sky is set, so the same sky is set again. At 0.01 it
        // has twice the fog that it had with the sample's own value.
        builder.currentWorld.environment.fogDensity = 0.01f;
        builder.SetSkybox("Sky_QuantumArid");
        EXPECT_FLOAT_EQ(fog(), 2 * arid);

        // "Empty" is a valid choice and shows neither mountains nor the background, whereas an
        // unknown name falls back to terrainBackground. The first element has to spell out
        // std::tuple, because the type of the list is deduced from it and the bare braces after it
        // only convert to that type.
        for (const auto& [name, mountains, isLevel] :
             {std::tuple("Empty", 0u, false), {"Mountain_E", 1u, false}, {"Player rig", 0u, true}}) {
            builder.SetLandscape(name);
            EXPECT_EQ(builder.parentLandscape->ChildCount(), mountains) << name;
            EXPECT_EQ(builder.terrainBackground->IsActive(), isLevel) << name;
        }
    });
}

TEST(Map, ThatCannotBePlayedLeadsToTheMenuWithTheReason) {
    using enum GameType;
    // The order matters. The first row has no change, so nothing is written and "bad" doesn't
    // exist yet; any later row would leave a file behind. The last two rows pass an empty function
    // instead of null, so that the intact sample replaces the damaged map of the row before and
    // only the mode is unsuitable. The long description has 8 << 20, or 8388608, characters.
    const struct {
        GameType mode;
        void (*change)(World&);
        const char* reason;
    } cases[] = {
        {Defense, nullptr, "not on this device"},
        {Defense, [](World& map) { map.stages[0].Targets[0].Position.x = NAN; }, "is damaged"},
        {Defense, [](World& map) { map.terrain.heightMapFileNameL = "bad.txt"; }, "is damaged"},
        {Defense, [](World& map) { map.standardActors.resize(2001); }, "too large"},
        {Defense, [](World& map) { map.networkActors.resize(900); }, "too large"},
        {Defense, [](World& map) { map.description.assign(8 << 20, 'a'); }, "too large"},
        {Defense, [](World& map) { map.stages.clear(); }, "starting places"},
        {Defense, [](World& map) { map.stages[0].Targets.clear(); }, "bases"},
        {Defense,
         [](World& map) { map.stages[0].Waves.waves = {{.enemyTypes = {"Tank"}, .enemiesToSpawn = 1}}; },
         "waves"},
        {TeamDeathMatch, [](World&) {}, "starting places"},
        {Conquer, [](World&) {}, "nests"},
    };
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    for (const auto& one : cases) {
        // The distance from the start of the array is the index of the case, since `one` refers to
        // the element itself.
        SCOPED_TRACE(&one - cases);
        ann.game.Do([&] {
            // Read afresh for each case, so that the changes don't add up and each reason has a
            // single cause.
            World map = ReadMap(SampleMap(1));
            if (one.change) {
                one.change(map);
                WriteMap(map, "bad");
            }
            // EntersWorld would not do here, as it fails unless the world gets built.
            GoToWorld("WorldBuilder", one.mode, "bad");
        });
        // From the second case on the player is already in the menu. Seeing the builder first
        // proves that the level was entered, so IsBackInMenu can't succeed on the menu that is
        // being left.
        ASSERT_TRUE(ann.Sees([] { return bool(WorldBuilder::instance); }));
        ASSERT_TRUE(ann.Sees(IsBackInMenu, 5));
        ASSERT_TRUE(ann.Plays(std::string("until shown \"") + one.reason + "\""));
    }
}

TEST(Map, CreatesOnlyWhatIsListed) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ann.game.Do([] {
        World map = ReadMap(SampleMap(7));
        // Cleared so that the props can be counted exactly: of the six names below only "Crag 1"
        // may turn into one.
        map.standardActors.clear();
        for (const char* name : {"Player rig", "Tank", "Map", "Sky_Fire", "../../x", "Crag 1"}) {
            map.standardActors.push_back({.AddressableId = name, .isAddressable = true});
            map.networkActors.push_back({.UID = "intruder", .AddressableId = std::string(name) + "_Addr"});
        }
        map.networkActors.push_back({.UID = "artifact", .Type = "AlienArtifact"});
        map.networkActors.push_back(
            {.UID = "wall", .AddressableId = "DestroyableShieldWall_Addr", .Team = 1, .Scale = Vector3::One});
        WriteMap(map, "plain");
        // The record names the bundle without the "-win64" that its file carries. The map still
        // lists "Crag 1", but with a bundle only the Iceberg is expected, so the bundle takes the
        // place of the listed props.
        map.sceneAssetBundle = "town";
        WriteMap(map, "bundled");
        Game::Current()->files.Write("bundled/town-win64", R"({"objects": [
            {"name": "Square", "position": [10, 0, 0], "rotation": [0, 90, 0], "scale": 2, "components": {"WaveManager": {}},
             "children": [{"template": "Iceberg", "position": [0, 0, 3]}, {"template": "Tank"}]}]})");
    });
    // The Iceberg's x is worked out from its parent: 3 m ahead, doubled by the scale to 6, turned
    // by 90 degrees from z to x, and added to the parent's 10 gives 16.
    for (const auto& [uid, prop, x] :
         {std::tuple("plain", "Crag 1(Clone)", 0.0f), {"bundled", "Iceberg(Clone)", 16.0f}}) {
        ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::DeathMatch, uid));
        ann.game.Do([&] {
            const std::vector<Ref<SceneObject>> props = WorldBuilder::instance->standardRoot->Children();
            ASSERT_EQ(props.size(), 1u);
            EXPECT_EQ(props[0]->Name(), prop);
            EXPECT_TRUE(props[0]->GetBelow<Collider>()) << "One could walk through it";
            EXPECT_NEAR(props[0]->transform.Position().x, x, 1e-3f);
            EXPECT_FALSE(FindByName("Tank(Clone)") || FindByName("artifact"));
            ZelvorActor& wall = *FindByName("wall")->Get<ZelvorActor>();
            EXPECT_EQ(wall.teamId, 1);
            // No match is begun in this test, so the state is set by hand before the wall is
            // damaged.
            AppSettings::instance->gameState = GameState::GameInProgress;
            wall.TakeDamage(wall.StartingHealth, DamageType::Bullet, 0, wall.object, nullptr);
            EXPECT_TRUE(wall.IsDead);
            // The one WaveManager is the level's own; the component that the bundle asks for must
            // not be added.
            EXPECT_EQ(FindAll<WaveManager>().size(), 1u);
        });
    }
}

TEST(Map, HasPartsThatOnlyItsBuilderMakes) {
    const std::vector<std::string> ids{"CliffA",
                                       "CliffB",
                                       "Gate",
                                       "Wall",
                                       "NavVolume",
                                       "SpawnBlocked",
                                       "InvisibleWall",
                                       "KillVolume",
                                       "TeleportPad",
                                       "PathHint",
                                       "InvisibleNavmesh",
                                       "OcclusionVolume_Runtime",
                                       "OcclusionTrigger_Runtime"};
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ann.game.Do([&] {
        World map = ReadMap(SampleMap(7));
        map.standardActors = {{.Type = "Tower", .Team = 1, .Position = {0, 0, 60}}};
        // The actors' count before each push sets the place. The tower makes it 1 for the first
        // id, so the 13 parts stand 6 m apart from x = -30 to x = 42.
        for (const std::string& id : ids)
            map.standardActors.push_back(
                {.AddressableId = id, .Position = {-36 + 6 * float(map.standardActors.size()), 0, 70}});
        WriteMap(map, "parts");
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::DeathMatch, "parts"));
    ann.game.Do([&] {
        const std::vector<Ref<SceneObject>> parts = WorldBuilder::instance->standardRoot->Children();
        // The indices below rely on this count: the tower comes first, so part i + 1 belongs to id
        // i. One part left out would shift those after it.
        ASSERT_EQ(parts.size(), ids.size() + 1);
        EXPECT_EQ(parts[0]->GetBelow<TeleportSnapPoint>()->Team, 1);
        for (std::size_t i = 0; i < ids.size(); ++i)
            EXPECT_EQ(parts[i + 1]->IsActive(), ids[i] != "InvisibleNavmesh") << ids[i];
    });
}

TEST(Map, HasZonesThatAliensWalkAroundAndPlayersThrough) {
    // The zone spans x from -16 to 34, y from -10 to 10 and z from -25 to -15.
    constexpr Vector3 Middle{9, 0, -20}, Size{50, 20, 10};
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ann.game.Do([&] {
        World map = ReadMap(SampleMap(1));
        map.standardActors.push_back(
            {.AddressableId = "NavVolume", .Type = "Prop", .Position = Middle, .Scale = Size});
        WriteMap(map, "detour");
    });
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::Defense, "detour"));
    const Bounds zone{Middle - Size * 0.5f, Middle + Size * 0.5f};
    ASSERT_TRUE(
        ann.Plays("press Start \n until state is GameInProgress \n walk 9,0,-20 13 \n look 9,0,-20 \n hold W "
                  "\n wait 3 \n release W"));
    EXPECT_TRUE(ann.Ask([&] { return zone.Contains(ZelvorCharacter::Local()->transform.Position()); }));

    // On the straight way to their goal they would cross it.
    int inside = 0;
    // Each poll adds the aliens that are inside the zone at that moment, and the wait ends when
    // one has got beyond z = -25. Without that condition, a count of 0 could just mean that none
    // had come so far.
    EXPECT_TRUE(ann.Sees(
        [&] {
            bool isPast = false;
            for (const Ref<ZelvorActor>& alien : TheDirector().aliveEnemies)
                if (alien) {
                    const Vector3 place = alien->transform.Position();
                    inside += zone.Contains(place);
                    isPast |= place.z < zone.low.z;
                }
            return isPast;
        },
        60));
    EXPECT_EQ(inside, 0);
}

TEST(Map, MayBeWhereTheGameStarts) {
    Story story;
    // ReadyForWorlds and PrepareForWorld are left out on purpose, so no level or mode has been
    // chosen. ReadRecord then takes the mode from the map's mainGameMode, which is Domination for
    // sample 5.
    Story::Player& ann = story.Add("Ann");
    ann.game.Do([] { EXPECT_TRUE(LoadFirstScene(SampleMap(5))); });
    ASSERT_TRUE(ann.Sees(IsWorldLoaded));
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->gameType; }), GameType::Domination);
}

TEST(MapDoor, OpensAfterItsCountdownOrForWhoComesNear) {
    Story story;
    Story::Player& ann = ReadyForWorlds(story);
    ASSERT_TRUE(EntersWorld(ann, "WorldBuilder", GameType::Defense, SampleMap(1)));
    const auto door = ann.Ask([] { return FindByName("door")->Get<EditorDoorController>(); });
    const auto hatch = ann.Ask([] { return FindByName("hatch")->Get<EditorDoorController>(); });
    // The ray runs along the walkable paths from 2 m on one side of the door to 2 m on the other;
    // a hit means that aliens can't get through.
    const auto isPassable = [&] {
        return !Paths::instance->Ray(door->transform.PointToWorld({0, 0, -2}),
                                     door->transform.PointToWorld({0, 0, 2}));
    };
    // On a slope, the ground is that far below one of its ends.
    const auto isShutBelow = [&] {
        const std::optional<Hit> hit = physics->Ray(door->transform.PointToWorld({3, -1.5f, -1}),
                                                    door->transform.Forward(), 2);
        return hit && hit->collider->object.Name() == "Right leaf";
    };

    ann.game.Do([&] { door->ToggleDoor(); });
    EXPECT_FALSE(ann.Sees([&] { return door->isOpen; }, 4)) << "before the match";
    ann.game.Do([&] {
        EXPECT_TRUE(door->visualWarning->IsActive());
        EXPECT_FALSE(isPassable());
        EXPECT_TRUE(isShutBelow());
        TheHub().StartGameBase();
        door->ToggleDoor();
    });
    // Together with the next wait this brackets the countdown, which must end between about 2.8
    // and 3.2 seconds after the toggle. The second toggle falls into it and must neither cancel it
    // nor start it again, or the door would not open within the last 0.4.
    EXPECT_FALSE(ann.Sees([&] { return door->isOpen; }, 2.8f));
    ann.game.Do([&] { door->ToggleDoor(); });
    EXPECT_TRUE(ann.Sees([&] { return door->isOpen; }, 0.4f));
    ann.game.Do([&] { door->ToggleDoor(); });
    EXPECT_TRUE(ann.Sees([&] { return door->isOpen && isPassable(); }, 2)) << "the button rests for a moment";
    // The door counts as open, and its path as free, before the leaves have moved out of the way,
    // so they get time of their own.
    EXPECT_TRUE(ann.Sees([&] { return !isShutBelow(); }, 2));

    // The order matters, as each distance starts from the state that the last one left. The hatch
    // is open after 7 m, so 7.9 m shows that it stays open there, not that a shut one would open.
    // At 5 m it is near enough, and only the lock keeps it shut.
    for (const auto& [metres, isLocked, isOpen] :
         {std::tuple(5.0f, true, false), {7.0f, false, true}, {7.9f, false, true}, {9.0f, false, false}}) {
        ann.game.Do([&] {
            hatch->doorLocked = isLocked;
            ZelvorPlayerController::instance->MovePlayerToPosition(hatch->transform.Position() +
                                                                   Vector3{-metres, 0, 0});
        });
        ASSERT_TRUE(ann.Plays("wait 0.5"));
        EXPECT_EQ(ann.Ask([&] { return hatch->isOpen; }), isOpen) << metres;
    }
}

}  // namespace
