/*
 * Checks the shared map record with several simulated players, over a network that delays and
 * loses messages. Code inside `Do` runs as that player, so `Draft()` in there is this player's own
 * copy. Ann opens a map built by `FullMap`; guests join, change it, and their copies are compared
 * with hers as JSON text. Between asking and checking, `peers` has to run, since a guest's change
 * counts only once the master has granted it.
 */
#include "game/editor/draft/MapDraft.h"

#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "engine/data/DataFolder.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/network/testing/TestPeers.h"
#include "game/Classes.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/GameModes.h"
#include "game/world/map/MapFolder.h"

namespace {

using World = MapRecords::World;
using enum GameType;

// Also the name of the folder and of the text file that the first test writes,
// "valley/valley.txt", so these have to change together.
constexpr const char* Id = "valley";

/// A place of its own for each that is asked for.
class Places {
public:
    // Braces evaluate from left to right, so both coordinates see the raised count: first {1, 0.5,
    // -1}, then {2, 0.5, -2}. Things that get swapped or lost on the way therefore show in the
    // JSON.
    Vector3 Next() { return {float(++count), 0.5f, -float(count)}; }
    MapRecords::WorldSpawnPoint Point(const std::string& name, const std::string& tag = "") {
        return {
            .Name = name, .Tag = tag, .Team = 1, .editorId = 2, .Position = Next(), .Rotation = {0, 45, 0}};
    }
    MapRecords::WorldActor Actor(const std::string& type) {
        // Taken before the UID is built, as it raises the count that makes the UID unique. In
        // `FullMap` the start point takes 1 and the first three points 2 to 4, so the first target
        // is "WarpGate5".
        const Vector3 place = Next();
        return {.UID = type + std::to_string(count),
                .AddressableId = "CliffA",
                .Name = "Editor_CliffA",
                .Type = type,
                .SpawnParams = "Minerals,True",
                .Team = 1,
                .Resources = 500,
                .Tris = 640,
                .editorId = 3,
                .groupUID = "group",
                .Position = place,
                .Rotation = {10, 20, 30},
                .Scale = {1, 2, 3}};
    }

private:
    int count = 0;
};

/// Has two of everything in every stage.
World FullMap(GameType mode, std::size_t stages) {
    Places places;
    World map{.UID = Id,
              .title = "Valley; north",
              .mainGameMode = std::string(NameOf(mode)),
              .mainDifficulty = "Hard",
              .autoDifficulties = false,
              .version = 7,
              .editorVersion = "0.9.0",
              .worldScale = 50,
              .startPoint = places.Point("StartPoint"),
              .leaderBoardId = Id,
              .leaderBoardKey = Id};
    // These run on through all stages, so that no name comes twice: the second stage begins with
    // "PlayerSpawn3" and, at four enemy spawns a stage, "EnemySpawn5".
    int spawn = 0, drop = 0, way = 0, enemy = 0, group = 0;
    const auto next = [](const char* name, int& number) { return name + std::to_string(++number); };
    for (std::size_t number = 0; number < stages; ++number) {
        MapRecords::WorldStage& stage = map.stages.emplace_back();
        stage.StageName = "Stage " + std::to_string(number);
        stage.Waves = {{{.name = "First", .enemyTypes = {"BugModel2AI"}, .enemiesToSpawn = 4}}, "Hard"};
        stage.OtherDifficulties = {{{{.name = "Easy one"}}, "Easy"}};
        for (int i = 0; i < 2; ++i) {
            stage.PlayerSpawns.push_back(places.Point(next("PlayerSpawn", spawn)));
            stage.DropPoints.push_back(places.Point(next("DropPoint", drop)));
            stage.MinerWayPoints.push_back(places.Point(next("WayPoint", way)));
            stage.Targets.push_back(places.Actor("WarpGate"));
            stage.MineralSpots.push_back(places.Actor("Minerals"));
            stage.PathIndicators.push_back(places.Actor("PathIndicator"));
            // Both groups refer to the first target by its UID, so the target has to be added
            // before them.
            stage.AttackGroups.push_back({next("AttackGroup", group), stage.Targets.front().UID});
            for (const char* tag : {"", "NoBoss"})
                stage.AttackGroups.back().EnemySpawns.push_back(places.Point(next("EnemySpawn", enemy), tag));
        }
    }
    for (const char* type : {"Prop", "LootBox", "AnimatedDoor", "WayPoint"})
        map.standardActors.push_back(places.Actor(type));
    for (const char* type : {"Spawner", "Turret"})
        map.networkActors.push_back(places.Actor(type));
    return map;
}

MapDraft& Draft() {
    return *MapDraft::instance;
}

/// Ann, who opens the map, and who comes to her.
class MapDrafts : public testing::Test {
protected:
    MapDrafts() {
        // Loading takes some steps of the game, and `Draft()` may be called only when the scene
        // has made the instance.
        ann.Do([] { network->LoadScene("Yard"); });
        EXPECT_TRUE(peers.RunUntil(ann, [] { return bool(MapDraft::instance); }));
    }

    // Ann must have opened a map before, or else the wait fails. It looks at the instance first,
    // because the newcomer's scene may not be loaded yet.
    TestGame& Guest(const std::string& name) {
        TestGame& guest = peers.AddInRoom(name);
        EXPECT_TRUE(peers.RunUntil(guest, [] { return MapDraft::instance && Draft().IsOpen(); }));
        return guest;
    }
    std::string MapOf(TestGame& game) {
        std::string text;
        game.Do([&] { text = World::ToJSON(Draft().Map()); });
        return text;
    }
    void Save(const std::vector<MapThing>& things) {
        bool isSaved = false;
        ann.Do([&] {
            // Listens before saving, so that the end can't be missed. A save that fails leaves
            // `isSaved` false, and the loop then runs through all its tries, at least 20 seconds.
            Draft().Saved.Listen([&](bool isWhole) { isSaved = isWhole; });
            Draft().Save(things);
        });
        // The disk takes the machine's time, and none of the game's.
        for (int tries = 0; tries < 20'000 && !isSaved; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            ann.Step(0);
        }
        EXPECT_TRUE(isSaved);
        // The listener refers to a local variable, so it must be gone before this returns; the
        // next save would write to it otherwise.
        ann.Do([] { Draft().Saved.RemoveAll(); });
    }

    // Runs while the members are initialized, so `peers` has to be declared before `ann`. The
    // scene must be written before anybody loads it, which the constructor does afterwards.
    TestGame& First() {
        peers.Write("scenes/Yard.json", R"({"objects": [
            {"components": {"AppSettings": {}}},
            {"components": {"NetworkView": {"id": 40000}, "MapDraft": {}}}]})");
        peers.Weather() = {.delay = 0.1f, .loss = 0.05f};
        return peers.AddInRoom("Ann");
    }

    TestPeers peers{AllClasses()};
    TestGame& ann = First();
};

TEST_F(MapDrafts, AreTheSameAfterLoadingAndSavingInEveryMode) {
    for (const GameType mode : {Defense, Protect, Domination, CaptureTheFlag, Conquer, Supremacy, Survival}) {
        SCOPED_TRACE(NameOf(mode));
        const bool hasStages = mode == Protect || mode == Domination || mode == Supremacy || mode == Survival;
        World map = FullMap(mode, hasStages ? 4 : 1);
        std::vector<MapThing> things;
        ann.Do([&] {
            // Written anew for each mode, so that every round begins at version 7 again.
            Game::Current()->files.Write("valley/valley.txt", World::ToJSON(map));
            Game::Current()->files.Write("valley/heights.png", "hills");
            things = Draft().Open(ReadMap(Id));
            // Opening moves the targets out of the record into `things`. The comparison below
            // holds only if saving puts them back into their stages, in the same order.
            EXPECT_TRUE(Draft().Map().stages.front().Targets.empty());
        });
        Save(things);
        ann.Do([&] {
            // Saving raises the version from 7 to 8 and enters the running editor version; all
            // else must come back as it was, including the height map that lies beside the text.
            map.version = 8;
            map.editorVersion = AppSettings::instance->CurrentVersion;
            EXPECT_EQ(World::ToJSON(ReadMap(Id)), World::ToJSON(map));
            EXPECT_EQ(Game::Current()->files.Read("valley/heights.png"), "hills");
            EXPECT_THAT(OwnMaps(), testing::ElementsAre(Id));
            EXPECT_FALSE(Draft().HasChanges());
        });
    }
}

TEST_F(MapDrafts, EndAlikeForAllWhoChangeThem) {
    TestGame& ben = peers.AddInRoom("Ben");
    // Ben is there before the map is open, unlike those who come through `Guest`. This second lets
    // his scene load, since the wait below calls `Draft()` without looking for an instance.
    peers.Run(1);
    ann.Do([] { Draft().Open(FullMap(Protect, 4)); });
    ASSERT_TRUE(peers.RunUntil(ben, [] { return Draft().IsOpen(); }));
    for (int round = 0; round < 10; ++round) {
        for (TestGame* game : {&ann, &ben})
            game->Do([&] {
                const bool isAnn = game == &ann;
                // Both want the same value, and the master's order decides. In the last round Ann
                // asks for 9 * 2 + 1 = 19 and Ben for 18, so either may stay, but nothing lower.
                Draft().Change("gameplayParameters/respawnTime", round * 2 + isAnn);
                Draft().Change("stages/1/Waves/waves/-", Wave{.name = isAnn ? "Ann's" : "Ben's"});
                // Two fields of the same wave: neither change may overwrite the other, as it would
                // if whole waves were sent.
                Draft().Change("stages/1/Waves/waves/0/" + std::string(isAnn ? "enemiesToSpawn" : "hpBonus"),
                               round);
            });
        // Shorter than the network's delay of 0.1, so the next round begins while Ben's requests
        // are still under way.
        peers.Run(0.05f);
    }
    // Gets the map as a whole after the changes, where Ben has built his from single ones.
    TestGame& cleo = Guest("Cleo");
    for (TestGame* game : {&ann, &ben, &cleo})
        EXPECT_TRUE(peers.RunUntil(*game, [] {
            const std::vector<Wave>& waves = Draft().Map().stages[1].Waves.waves;
            // One wave from `FullMap` and one from each of two players in ten rounds make 21; the
            // last round writes 9 to both fields.
            return waves.size() == 21 && waves[0].enemiesToSpawn == 9 && waves[0].hpBonus == 9;
        }));
    EXPECT_EQ(MapOf(ben), MapOf(ann));
    EXPECT_EQ(MapOf(cleo), MapOf(ann));
    ann.Do([] {
        EXPECT_GE(Draft().Map().gameplayParameters.respawnTime, 18);
        EXPECT_TRUE(Draft().HasChanges());
    });
}

TEST_F(MapDrafts, LoseOnlyTheWaveThatTwoRemoveAtOnce) {
    World map = FullMap(Defense, 1);
    map.stages[0].Waves.waves = {{.name = "a"}, {.name = "b"}, {.name = "c"}};
    ann.Do([&] { Draft().Open(map); });
    TestGame& ben = Guest("Ben");
    // Both mean "b". Once Ann's removal is done, "c" has moved up to number 1, so Ben's request
    // must be refused or it would take "c" as well.
    for (TestGame* game : {&ann, &ben})
        game->Do([] { Draft().Remove("stages/0/Waves/waves/1"); });
    // Ben has to hear of the removal and of his refusal before he asks again; then number 1 is "c"
    // for him too, and his new name for it counts.
    peers.Run(1);
    ben.Do([] { Draft().Change("stages/0/Waves/waves/1/name", std::string("last")); });
    peers.Run(1);
    ann.Do([] {
        const std::vector<Wave>& waves = Draft().Map().stages[0].Waves.waves;
        ASSERT_EQ(waves.size(), 2u);
        EXPECT_EQ(waves[1].name, "last");
    });
}

TEST_F(MapDrafts, TakeOnlyWhatGuestsMayChangeAndMapsMayHave) {
    ann.Do([] { Draft().Open(FullMap(Defense, 1)); });
    TestGame& mallory = Guest("Mallory");
    const std::string before = MapOf(ann);
    // Parts and JSON, where an empty text asks for removal. Among them are whole lists, wave 7
    // where there is only one, a number too big for 64 bits, JSON that breaks off, a text of
    // 110,000 letters, wrong types and unknown names.
    const std::pair<const char*, std::string> attempts[] = {
        {"UID", R"("other")"},
        {"status", "1"},
        {"terrain/heightMapFileNameL", R"("../x")"},
        {"stages", "[]"},
        {"stages/-", "{}"},
        {"stages/0", ""},
        {"stages/0/Targets/-", "{}"},
        {"stages/0/Waves", ""},
        {"stages/0/Waves/waves/7", "{}"},
        {"stages/0/Waves/waves/99999999999999999999", "{}"},
        {"stages/0/Waves/waves/-", "{"},
        {"stages/0/Waves/waves/-", R"({"name": ")" + std::string(110'000, 'x') + R"("})"},
        {"environment/fogDensity", R"("NaN")"},
        {"environment/nothing", "1"},
        {"gameplayParameters/respawnTime", "1e30"},
        {"gameplayParameters/~", "1"},
        {"title", ""},
        {"title", "{}"},
        {"", "{}"}};
    mallory.Do([&] {
        for (const auto& [part, json] : attempts)
            Draft().object.Get<NetworkView>()->Call(To::Master, "AskForChange", {part, json, 0, 0, 0, 0});
    });
    peers.Run(2);
    EXPECT_EQ(MapOf(ann), before);
    // Shows that the guest's changes do reach Ann and that she still takes a proper one; without
    // it, the comparison above would also hold if nothing had arrived.
    mallory.Do([] { Draft().Change("title", std::string("Ours")); });
    EXPECT_TRUE(peers.RunUntil(ann, [] { return Draft().Map().title == "Ours"; }));
}

}  // namespace
