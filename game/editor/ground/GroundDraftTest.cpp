/*
 * Plays the shared ground of the map editor with several simulated games and checks that all of
 * them end up with the same ground, byte for byte. The fixture starts Ann first, who is the
 * master, and opens a map; guests join later and wait until their ground is open. Each test acts
 * for a player through `Do`, in which `Ground()`, `Deeds::instance` and the like are those of that
 * player. The game's time passes in `peers.Run`, `RunUntil` and `Step`, but side threads and the
 * disk take real time, for which `Awaits` and `Save` sleep between frames.
 */
#include "game/editor/ground/GroundDraft.h"

#include <gmock/gmock.h>

#include <chrono>
#include <cmath>
#include <functional>
#include <future>
#include <limits>
#include <memory>
#include <thread>

#include "engine/data/DataFolder.h"
#include "engine/maths/Random.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/time/FramePace.h"
#include "engine/time/SideThreads.h"
#include "game/Classes.h"
#include "game/editor/MapTable.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapDraft.h"
#include "game/world/map/MapFolder.h"

namespace {

using Dab = GroundDab::Kind;

// Means the ground of the game whose `Do` is running, so call it from within one, and only once
// that game has its scene. `GetsGround` tests the instance first for this reason.
GroundDraft& Ground() {
    return *GroundDraft::instance;
}

/// Ann edits a map, and others come to her, on a poor line.
class GroundDrafts : public testing::Test {
protected:
    // The scene takes frames to load and `MapDraft` is there only afterwards, hence the wait. The
    // step of 0.1 s gives its components a frame before the map is opened.
    GroundDrafts() {
        ann.Do([] { network->LoadScene("Yard"); });
        EXPECT_TRUE(peers.RunUntil(ann, [] { return bool(MapDraft::instance); }));
        ann.Step(0.1f);
        // Names no pictures, so the ground begins like a default `GroundSheet`. The test of taken
        // back strokes relies on that when it expects `after({})`.
        ann.Do([] { MapDraft::instance->Open({.UID = "valley", .stages = {{}}, .terrain = {.size = 1}}); });
    }

    // Comes back only when the ground is open, so that tests can compare it or touch it at once.
    // It uses EXPECT, because ASSERT can't leave a function that returns a value.
    TestGame& Guest(const std::string& name) {
        TestGame& guest = peers.AddInRoom(name);
        EXPECT_TRUE(GetsGround(guest));
        return guest;
    }
    /// For what takes the machine's time, and none of the game's.
    bool Awaits(TestGame& game, const std::function<bool()>& condition) {
        // Between two tries it sleeps 2 ms, so 2000 tries give the side threads at least 4 s of
        // real time. Game time alone would run out before they have done anything.
        for (int tries = 0; tries < 2000; ++tries) {
            if (peers.RunUntil(game, condition, 0.05f))
                return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return false;
    }
    bool GetsGround(TestGame& guest) {
        return Awaits(guest, [] { return GroundDraft::instance && Ground().IsOpen(); });
    }
    // Six strings: heights, weights and holes of the left half, then of the right. Two grounds are
    // equal only if all bytes of their pictures are, and a mismatch tells by its position what
    // differs.
    static std::vector<std::string> Told(const GroundSheet& sheet) {
        std::vector<std::string> ground;
        for (const GroundSheet::Half half : {GroundSheet::Left, GroundSheet::Right}) {
            ground.push_back(sheet.Heights(half).ToPng());
            ground.push_back(sheet.Weights(half).ToPng());
            ground.push_back(testing::PrintToString(sheet.Holes(half)));
        }
        return ground;
    }
    /// As all peers should have it.
    std::vector<std::string> GroundOf(TestGame& game) {
        std::vector<std::string> ground;
        game.Do([&] { ground = Told(Ground().Sheet()); });
        return ground;
    }
    // All dabs go out in one frame, and `EndStroke` makes the next touch a new deed. The two
    // seconds let them reach everybody, also when a message is lost and has to come again.
    void Stroke(TestGame& game, const std::vector<GroundDab>& dabs) {
        game.Do([&] {
            for (const GroundDab& dab : dabs)
                Ground().Touch(dab);
            Ground().EndStroke();
        });
        peers.Run(2);
    }
    // Takes back several in one frame, without waiting for the master's answer to the first. Some
    // tests need just that, so don't put a `Run` into the loop.
    void Undo(TestGame& game, int times = 1) {
        game.Do([&] {
            for (int time = 0; time < times; ++time)
                Deeds::instance->TakeBackLast();
        });
        peers.Run(2);
    }
    void Redo(TestGame& game) {
        game.Do([] { Deeds::instance->DoAgain(); });
        peers.Run(2);
    }
    bool MapHasChanges() {
        bool hasChanges = false;
        ann.Do([&] { hasChanges = MapDraft::instance->HasChanges(); });
        return hasChanges;
    }
    void Save() {
        // The listener stays.
        const auto isSaved = std::make_shared<bool>(false);
        // Each save adds one more listener, and those of earlier saves are called again. Each has
        // its own flag and shares its ownership, since a reference to a local variable would
        // dangle after this method has returned.
        ann.Do([&] {
            MapDraft::instance->Saved.Listen([isSaved](bool isWhole) { *isSaved = isWhole; });
            MapDraft::instance->Save({});
        });
        // The disk takes the machine's time, and none of the game's.
        for (int tries = 0; tries < 20'000 && !*isSaved; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            // A frame of no length: Ann's game can notice what has been finished beside it while
            // its clock stands still. The 20,000 tries of at least 1 ms make 20 s or more before
            // the test gives up.
            ann.Step(0);
        }
        EXPECT_TRUE(*isSaved);
    }

    // Writes the files before Ann joins, as her game loads the scene from them. Both halves come
    // from one template, and the right one names the left as its master.
    TestGame& First() {
        peers.Write("layers.json", R"({"EditedTerrain": 17})");
        peers.Write("materials/sand.json", R"({"look": "Ground"})");
        peers.Write("templates/Half.json", R"({
            "layer": "EditedTerrain", "rotation": [0, 180, 0],
            "components": {"BuiltMesh": {}, "MeshCollider": {},
                           "TerrainGenerator": {"xSize": 30, "zSize": 30, "amplitude": 10}}})");
        peers.Write("scenes/Yard.json", R"({"objects": [
            {"components": {"AppSettings": {}}},
            {"name": "Table", "scale": 0.02,
             "components": {"MapTable": {"left": "Left", "right": "Right", "biomes": [{"name": "Desert", "ground": "sand"}]}},
             "children": [{"name": "Left", "template": "Half"},
                          {"name": "Right", "template": "Half",
                           "components": {"TerrainGenerator": {"masterTerrain": "../Left"}}}]},
            {"components": {"NetworkView": {"id": 40000}, "MapDraft": {}, "Deeds": {}, "GroundDraft": {"table": "/Table"}}}]})");
        // Set before anybody joins, so that no test runs on a perfect line: messages are late by
        // 0.1 s, and some of them are lost.
        peers.Weather() = {.delay = 0.1f, .loss = 0.05f};
        return peers.AddInRoom("Ann");
    }

    TestPeers peers{AllClasses()};
    // Has to stay below `peers`: members are initialised in the order of their declaration, and
    // `First` already uses them.
    TestGame& ann = First();
};

// Ann and Ben touch the same places in the same frames, so each sees their own touches and those
// of the other at different times. Raising, smoothing and levelling give other heights in another
// order, so the grounds are equal only if all keep to the order of the master.
TEST_F(GroundDrafts, AreTheSameForAllWhoTouchTheSamePlace) {
    TestGame& ben = Guest("Ben");
    // The halves meet at 1. A radius of 0.2 around 0.98 reaches from 0.78 to 1.18, across the
    // seam, and the second place overlaps with the first.
    const auto touch = [](Dab kind, float force) {
        for (const Vector2 place : {Vector2{0.5f, 0.98f}, Vector2{0.4f, 1.2f}})
            Ground().Touch({kind, place, 0.2f, force, 0.7f, 2});
    };
    for (int round = 0; round < 10; ++round) {
        ann.Do([&] { touch(Dab::Raise, 0.0123f), touch(Dab::Smooth, 0.3f), touch(Dab::Paint, 0.2f); });
        ben.Do([&] { touch(Dab::Level, 0.1f), touch(Dab::Lower, 0.003f), touch(Dab::Cut, 1); });
        peers.Run(0.05f);
    }
    // Eve comes while Ben goes on for 2 s with 40 touches. Some are in the ground that she is
    // given and others reach her one by one; one that is missing or counted twice would show in
    // her heights.
    TestGame& eve = peers.AddInRoom("Eve");
    for (int round = 0; round < 20; ++round) {
        ben.Do([&] { touch(Dab::Raise, 0.01f); });
        peers.Run(0.1f);
    }
    ASSERT_TRUE(GetsGround(eve));
    // What is lost on the way comes again, each time a little later.
    peers.Run(5);
    const std::vector<std::string> ground = GroundOf(ann);
    EXPECT_EQ(ground, GroundOf(ben));
    EXPECT_EQ(ground, GroundOf(eve));

    // Compares the files as well: opened anew from them, the map has to give the same bytes. The
    // height on the seam shows that something was really raised, and that not just flat grounds
    // were equal.
    Save();
    ann.Do([&] {
        MapDraft::instance->Open(ReadMap("valley"));
        EXPECT_GT(Ground().table->GroundAt({0, 0, 0})->y, 1) << "on the seam";
    });
    EXPECT_EQ(GroundOf(ann), ground);
}

TEST_F(GroundDrafts, TakeBackWholeStrokesAndLeaveThoseOfOthers) {
    const std::vector<GroundDab> hill(20, {Dab::Raise, {0.5f, 0.9f}, 0.2f, 0.02f});
    const std::vector<GroundDab> path{{Dab::Paint, {0.4f, 1}, 0.3f, 0.6f, 0, 1}, {Dab::Cut, {0.5f, 0.5f}}};
    const std::vector<GroundDab> plain(5, {Dab::Level, {0.6f, 1}, 0.3f, 0.3f, 0.4f});
    const std::vector<GroundDab> random{{.kind = Dab::Roll, .number = 7}};
    // Works out the expected ground without any network, from a fresh sheet and the strokes that
    // are left. A stroke that is taken back must therefore leave the ground as if it had never
    // been, with all later ones applied to what is below it.
    const auto after = [](const std::vector<std::vector<GroundDab>>& strokes) {
        GroundSheet sheet;
        for (const std::vector<GroundDab>& stroke : strokes)
            for (const GroundDab& dab : stroke)
                sheet.Apply(dab);
        return Told(sheet);
    };
    TestGame& ben = Guest("Ben");
    Stroke(ann, hill);
    Stroke(ben, path);
    Stroke(ann, plain);
    Stroke(ben, random);
    // She has seen none of these strokes, and still has what is left of them.
    TestGame& eve = Guest("Eve");
    // The list has to be in the order in which the strokes count, not in which they were first
    // made. After Ann's redo, `plain` has gone from the third place to the last.
    const auto expectAll = [&](const std::vector<std::vector<GroundDab>>& strokes) {
        for (TestGame* game : {&ann, &ben, &eve})
            EXPECT_EQ(GroundOf(*game), after(strokes));
    };
    expectAll({hill, path, plain, random});
    // What is done again is the newest, also for who comes in between.
    Undo(ann);
    expectAll({hill, path, random});
    TestGame& dan = Guest("Dan");
    Redo(ann);
    expectAll({hill, path, random, plain});
    EXPECT_EQ(GroundOf(dan), GroundOf(ann));
    // Eve has made no stroke, so hers changes nothing. Ben's takes away `random`, his newest,
    // though Ann's `plain` is newer.
    Undo(eve);
    Undo(ben);
    expectAll({hill, path, plain});
    Undo(ann, 2);
    expectAll({path});
    // Two at once, of which only one is left.
    Undo(ben, 2);
    Undo(ann);
    expectAll({});

    // There and back, before any of it has come to the master.
    ben.Do([&] {
        for (const GroundDab& dab : path)
            Ground().Touch(dab);
        // All in one frame, so the touches of `path` have not yet come back from the master when
        // they are taken back. `Deeds` has to know a stroke from the moment it is asked for. The
        // last word is to do it again, so `path` stays.
        Deeds::instance->TakeBackLast();
        Deeds::instance->DoAgain();
        Deeds::instance->TakeBackLast();
        Deeds::instance->DoAgain();
    });
    peers.Run(2);
    expectAll({path});
    Undo(ben);
    expectAll({});

    // The last one is still on its way.
    ben.Do([&] {
        Ground().Touch(hill.front());
        Ground().EndStroke();
    });
    // Much shorter than the delay of 0.1 s, so the first stroke is still unanswered when the
    // second begins. Taking back the last one must hit `plain` and leave `hill`.
    peers.Run(0.02f);
    ben.Do([&] {
        Ground().Touch(plain.front());
        Deeds::instance->TakeBackLast();
    });
    peers.Run(2);
    expectAll({{hill.front()}});
    // Nobody takes back what another did.
    eve.Do([] {
        // Goes past `Deeds` and calls the master directly, with strokes from -1 to 8 that aren't
        // Eve's. The seven arguments have to match those of `AskForTouch` in order and type.
        for (int stroke = -1; stroke < 9; ++stroke)
            Ground().object.Get<NetworkView>()->Call(To::Master, "AskForTouch",
                                                     {stroke, Dab::TakeBack, Vector2{}, 0.0f, 0.0f, 0.0f, 0});
    });
    peers.Run(2);
    expectAll({{hill.front()}});

    ben.Do([] { EXPECT_TRUE(Deeds::instance->HasAny()); });
    ann.Do([&] {
        Ground().Touch(hill.front());
        // Another map is opened in the middle of a stroke, whose touch may still be on its way.
        // Strokes of the old ground mean nothing on the new one, so none may be left to take back.
        MapDraft::instance->Open({.UID = "other", .stages = {{}}, .terrain = {.size = 1}});
        EXPECT_FALSE(Deeds::instance->HasAny());
    });
}

TEST_F(GroundDrafts, GoOnAfterAMatchAlsoWithWhatCameTooLateToBeSaved) {
    // The second argument of `Open` stands for the return from a match: the ground that the editor
    // remembers goes on, with its strokes. Without it the map is read from its files alone.
    const auto comesBack = [&] { ann.Do([] { MapDraft::instance->Open(ReadMap("valley"), true); }); };
    const std::vector<std::string> flat = GroundOf(ann);
    Stroke(ann, {{Dab::Raise, {0.5f, 0.9f}, 0.2f, 0.2f}});
    Save();
    const std::vector<std::string> saved = GroundOf(ann);
    comesBack();
    EXPECT_FALSE(MapHasChanges());
    // Made after the save and before the return, so the files lack this hole. It has to be there
    // afterwards, and the map has to count as changed, or nobody would know that it must be saved.
    Stroke(ann, {{Dab::Cut, {0.5f, 0.5f}}});
    const std::vector<std::string> late = GroundOf(ann);
    comesBack();
    EXPECT_TRUE(MapHasChanges());
    EXPECT_EQ(GroundOf(ann), late);
    Save();
    // Opened without the editor's memory, which shows that the second save has written the late
    // hole too.
    ann.Do([] { MapDraft::instance->Open(ReadMap("valley")); });
    EXPECT_EQ(GroundOf(ann), late);

    // The hole was all that differed from `saved`, so closing it gives those bytes again. The
    // stroke can then still be taken back and done again after another save and return.
    Stroke(ann, {{Dab::MendAll}});
    EXPECT_EQ(GroundOf(ann), saved);
    Save();
    comesBack();
    Undo(ann);
    EXPECT_EQ(GroundOf(ann), late);
    Redo(ann);
    EXPECT_EQ(GroundOf(ann), saved);
    // The record has the land's size, and knows nothing of a late one.
    ann.Do([] { MapDraft::instance->Change("terrain/size", 3); });
    peers.Run(1);
    comesBack();
    EXPECT_EQ(GroundOf(ann), saved);
    // Without this, the test would also pass if the hill had been lost everywhere and `saved` were
    // as flat as the beginning.
    EXPECT_NE(GroundOf(ann), flat);
}

TEST_F(GroundDrafts, SaveWhatIsTakenBackAndDoneAgainAfterAMatch) {
    const auto comesBack = [&] { ann.Do([] { MapDraft::instance->Open(ReadMap("valley"), true); }); };
    const auto saved = [&] {
        // Reads what is on the disk, not what the game holds. A picture that isn't there counts as
        // empty. The holes of the left half suffice, since both cuts of this test have a second
        // coordinate below 1.
        Save();
        std::vector<std::string> files;
        ann.Do([&] {
            const MapRecords::World map = ReadMap("valley");
            for (const std::string& name : {map.terrain.heightMapFileNameL, map.terrain.heightMapFileNameR,
                                            map.terrain.splatMapFileNameL, map.terrain.splatMapFileNameR})
                files.push_back(ReadMapFile("valley", name, 1 << 20).value_or(""));
            files.push_back(testing::PrintToString(map.terrain.holesIndexL));
        });
        return files;
    };
    // Changes heights, weights and holes once, so that `before` already has something of each
    // kind. What follows then compares contents, not just whether a file exists.
    Stroke(ann, {{Dab::Raise, {0.3f, 0.4f}, 0.2f, 0.1f},
                 {Dab::Paint, {0.3f, 0.4f}, 0.2f, 0.1f, 0, 2},
                 {Dab::Cut, {0.9f, 0.9f}}});
    const std::vector<std::string> before = saved();
    // One kind at a time: each changes only heights, only weights or only holes. If one of them
    // weren't marked for saving, another kind in the same stroke might hide it.
    for (const GroundDab& dab :
         {GroundDab{Dab::Raise, {0.5f, 0.9f}, 0.2f, 0.2f},
          GroundDab{Dab::Paint, {0.5f, 0.9f}, 0.2f, 0.2f, 0, 1}, GroundDab{Dab::Cut, {0.5f, 0.5f}}}) {
        SCOPED_TRACE(NameOf(dab.kind));
        Stroke(ann, {dab});
        const std::vector<std::string> after = saved();
        // Not EXPECT_NE, which would print whole pictures when it fails.
        EXPECT_TRUE(after != before);
        comesBack();
        // Nothing has been touched since the return, so taking back alone must mark the pictures
        // as changed. Otherwise the save would leave the files as they were `after`.
        Undo(ann);
        EXPECT_TRUE(saved() == before);
        comesBack();
        Redo(ann);
        EXPECT_TRUE(saved() == after);
        comesBack();
        Undo(ann);
        EXPECT_TRUE(saved() == before);
    }
}

TEST_F(GroundDrafts, ForgetOldStrokesAlikeEverywhere) {
    TestGame& ben = Guest("Ben");
    // Spreads the touches over seven places and five forces: number 9 goes to 2/7 with a force of
    // 0.04, and number 10 to 3/7 with none.
    const auto touch = [](int number) {
        Ground().Touch({Dab::Raise, {float(number % 7) / 7, 1}, 0.3f, 0.01f * float(number % 5)});
    };
    // Ann's long one lies between all of Ben's.
    for (int number = 0; number < 60; ++number) {
        ann.Do([&] { touch(number); });
        // Ben ends a stroke with each touch and has 60 of them, while Ann never ends hers, so all
        // of her touches are one.
        ben.Do([&] { touch(number + 3), Ground().EndStroke(); });
        peers.Run(0.05f);
    }
    TestGame& eve = Guest("Eve");
    Undo(ann);
    Undo(ben, 15);
    peers.Run(3);
    // With the 15 before, these are 85 requests for 60 strokes, so he surely reaches the end of
    // what can be taken back. Requests beyond that must do no harm.
    Undo(ben, 70);
    peers.Run(3);
    ben.Do([] { EXPECT_FALSE(Deeds::instance->HasAny()); });
    // On a busy machine some of that is still on its way.
    for (int i = 0; i < 20 && (GroundOf(ann) != GroundOf(ben) || GroundOf(ann) != GroundOf(eve)); ++i)
        peers.Run(1);
    const std::vector<std::string> ground = GroundOf(ann);
    EXPECT_NE(ground, Told({})) << "what is too long ago stays";
    EXPECT_EQ(ground, GroundOf(ben));
    EXPECT_EQ(ground, GroundOf(eve));
}

TEST_F(GroundDrafts, TakeNothingFromStrangersThatNoBrushDoes) {
    TestGame& eve = Guest("Eve");
    // Sends each touch twice, with a height that is no number and with one far too large, so both
    // are tried with each kind and place.
    const auto send = [&](Dab kind, Vector2 place, float radius, float force, int number) {
        eve.Do([&] { Ground().Touch({kind, place, radius, force, NAN, number}); });
        eve.Do([&] { Ground().Touch({kind, place, radius, force, 1e30f, number}); });
    };
    const std::vector<std::string> flat = GroundOf(ann);
    send(Dab::Raise, {NAN, 0}, 0.1f, 1, 0);
    send(Dab::Raise, {0, 0}, 0.1f, -INFINITY, 0);
    peers.Run(0.5f);
    // A place that is no number, or an endless force, can't be brought into any range, so such
    // touches must change nothing at all.
    EXPECT_EQ(GroundOf(ann), flat);

    for (const Dab kind :
         {Dab::Raise, Dab::Smooth, Dab::Level, Dab::Paint, Dab::Cut, Dab::MendAll, Dab::Roll})
        send(kind, {-1e30f, 1e30f}, 1e30f, 1e30f, std::numeric_limits<int>::min());
    peers.Run(0.5f);
    // It doesn't matter here what these huge values make of the ground, only that everybody makes
    // the same of them. The least int is among them because it can't be negated and is no index.
    EXPECT_EQ(GroundOf(ann), GroundOf(eve));

    // Who asks for the ground again and again gets it once.
    for (int i = 0; i < 50; ++i)
        eve.Do([] { Ground().object.Get<NetworkView>()->Call(To::Master, "AskForGround", {}); });
    peers.Run(0.5f);
    EXPECT_EQ(GroundOf(ann), GroundOf(eve));

    // A flood is cut short, and what is told without the master's word counts nowhere.
    int heard = 0;
    ann.Do([&] { Ground().Changed.Listen([&] { ++heard; }); });
    for (int i = 0; i < 2000; ++i)
        eve.Do([] { Ground().Touch({Dab::Cut, {0.5f, 0.5f}}); });
    peers.Run(1);
    // Wide bounds on purpose: some of the 2000 touches must get through, and at least three
    // quarters must not.
    EXPECT_GT(heard, 50);
    EXPECT_LT(heard, 500);
}

TEST_F(GroundDrafts, ReachAllWhoComeTogetherHoweverOftenSomeOfThemAsk) {
    // As large as grounds get: painted all over, at each size that the land has had.
    Random chance(1);
    // Noise hardly gets smaller in a PNG, so the ground is about as heavy to send as it can be.
    // The fixed seed makes it the same in each run.
    Image weights(GroundSheet::Across, GroundSheet::Across);
    for (int y = 0; y < weights.Height(); ++y)
        for (int x = 0; x < weights.Width(); ++x)
            weights.At(x, y) = {std::uint8_t(chance.Int(0, 255)), std::uint8_t(chance.Int(0, 255)),
                                std::uint8_t(chance.Int(0, 255)), std::uint8_t(chance.Int(0, 255))};
    ann.Do([&] {
        Game::Current()->files.Write("wild/weights.png", weights.ToPng());
        MapDraft::instance->Open(
            {.UID = "wild",
             .stages = {{}},
             .terrain = {.splatMapFileNameR = "weights.png", .splatMapFileNameL = "weights.png", .size = 1}});
        // Goes through the sizes one by one, since the ground keeps something for each that it has
        // had, and a newcomer needs all of that.
        for (const int size : {2, 3, 4, 5})
            MapDraft::instance->Change("terrain/size", size);
    });
    peers.Run(1);
    std::vector<TestGame*> guests;
    for (const char* name : {"Ben", "Cleo", "Dan"})
        guests.push_back(&peers.AddInRoom(name));
    for (TestGame* guest : guests)
        guest->Do([] {
            for (int i = 0; i < 30; ++i)
                Ground().object.Get<NetworkView>()->Call(To::Master, "AskForGround", {});
        });
    for (TestGame* guest : guests)
        EXPECT_TRUE(GetsGround(*guest));
    EXPECT_TRUE(GroundOf(Guest("Eve")) == GroundOf(ann));
    // So much to send, and 90 extra requests, must not cost Ann her connection or her place as
    // master.
    ann.Do([] { EXPECT_TRUE(network->Client().IsOnline() && network->Room().IsMaster()); });
}

TEST_F(GroundDrafts, ReachWhoComesWhileAnotherSizeIsWorkedOut) {
    std::promise<void> end;
    // Shared and copied into each job, as eight of them wait for the same promise.
    const std::shared_future<void> isOver = end.get_future();
    const auto isLarger = [] { return Ground().Sheet().Size() == 2; };
    ann.Do([&] {
        *hasFramePace = true;
        // All that is done beside the game waits for these.
        for (int thread = 0; thread < 8; ++thread)
            SideThreads::instance->Add([isOver] { isOver.wait(); });
        MapDraft::instance->Change("terrain/size", 2);
    });
    TestGame& ben = peers.AddInRoom("Ben");
    EXPECT_TRUE(peers.RunUntil(ben, [] { return bool(GroundDraft::instance); }));
    peers.Run(1);
    // The new size is worked out beside the game and stands behind the blocked jobs, so after a
    // second Ann still has the old one. This proves that Ben really came in between.
    ann.Do([&] { EXPECT_FALSE(isLarger()); });
    end.set_value();
    EXPECT_TRUE(Awaits(ann, isLarger));
    EXPECT_TRUE(GetsGround(ben));
    // Ben joined while the ground still had size 1. By the time it is open for him, it has to be
    // the larger one.
    ben.Do([&] { EXPECT_TRUE(isLarger()); });
}

TEST_F(GroundDrafts, CloseAllHolesAtOnceAlsoForGuests) {
    TestGame& ben = Guest("Ben");
    const auto holes = [](TestGame& game) {
        std::size_t count = 0;
        game.Do([&] {
            count = Ground().Sheet().Holes(GroundSheet::Left).size() +
                    Ground().Sheet().Holes(GroundSheet::Right).size();
        });
        return count;
    };
    // Both halves together, as a sheet is 1 wide and 2 long.
    constexpr int Most = 2 * GroundSheet::Cells * GroundSheet::Cells;
    ann.Do([] {
        // Counts row by row. Half a cell is added to hit the middle: with C cells across, cell 0
        // lies at 0.5/C in both directions, and cell C at 0.5/C and 1.5/C. On the edge, rounding
        // could cut the neighbour instead.
        for (int cell = 0; cell < Most; ++cell)
            Ground().Touch({Dab::Cut, Vector2{float(cell % GroundSheet::Cells) + 0.5f,
                                              float(cell / GroundSheet::Cells) + 0.5f} /
                                          GroundSheet::Cells});
    });
    peers.Run(1);
    // Stops here if a hole is missing, since closing them would prove little then. Ben closes all
    // of them with a single touch.
    ASSERT_EQ(holes(ben), std::size_t(Most));
    ben.Do([] { Ground().Touch({Dab::MendAll}); });
    peers.Run(1);
    EXPECT_EQ(holes(ann), 0u);
    EXPECT_EQ(holes(ben), 0u);
}

TEST_F(GroundDrafts, GiveBackThePeaksThatASmallerLandHasCutOff) {
    // A plain of 20 with a single peak of 250, which is too high for the smallest land.
    Image heights(31, 31, {20, 0, 0});
    heights.At(15, 15) = {250, 0, 0};
    ann.Do([&] {
        Game::Current()->files.Write("peak/heights.png", heights.ToPng());
        MapDraft::instance->Open(
            {.UID = "peak", .stages = {{}}, .terrain = {.heightMapFileNameL = "heights.png", .size = 4}});
    });
    // The way to the sheet and back drops the height that was given and brings that of the ground,
    // in metres.
    const auto metres = [](TestGame& game, Vector3 place) {
        float height = 0;
        game.Do([&] { height = Ground().ToWorld(Ground().ToSheet(place)).y; });
        return height;
    };
    const auto resize = [&](int size) {
        ann.Do([&] { MapDraft::instance->Change("terrain/size", size); });
        peers.Run(1);
    };
    constexpr Vector3 Peak{0, 0, 0}, Plain{24, 0, 36};
    const float peak = metres(ann, Peak), plain = metres(ann, Plain);
    resize(1);
    EXPECT_LT(metres(ann, Peak), peak / 2);
    EXPECT_NEAR(metres(ann, Plain), plain, 0.1f);
    // Who comes only now has never seen that peak.
    TestGame& ben = Guest("Ben");
    // The peak can only come back if the sheet has kept it apart from the ground that is shown.
    // Ben came when it was gone, so he must have been given it too, or his ground would differ
    // now.
    resize(4);
    EXPECT_NEAR(metres(ann, Peak), peak, 0.1f);
    EXPECT_EQ(GroundOf(ann), GroundOf(ben));
}

TEST_F(GroundDrafts, LeaveAloneWhatNobodyTouches) {
    // Both have odd sizes of their own, so equal bytes after a save show that the files were left
    // alone and not written anew.
    Image heights(7, 7, {40, 0, 0}), weights(5, 5, {10, 20, 30, 40});
    ann.Do([&] {
        Game::Current()->files.Write("valley/heights.png", heights.ToPng());
        Game::Current()->files.Write("valley/weights.png", weights.ToPng());
        MapDraft::instance->Open({.UID = "valley",
                                  .stages = {{}},
                                  .terrain = {.heightMapFileNameL = "heights.png",
                                              .splatMapFileNameL = "weights.png",
                                              .holesIndexL = {30, 5},
                                              .size = 1}});
        // 40 of 255, on a land whose highest ground is 30 m, is about 4.7 m.
        EXPECT_NEAR(Ground().ToWorld({0.5f, 0.5f}).y, 30 * 40 / 255.0f, 0.01f);
        EXPECT_NEAR(Ground().table->GroundAt({0, 0, 45})->y, 30 * 40 / 255.0f, 0.01f);
    });
    Save();
    ann.Do([&] {
        EXPECT_EQ(Game::Current()->files.Read("valley/heights.png"), heights.ToPng());
        // The holes keep even their odd order, and the right half, which had no picture, still has
        // none.
        EXPECT_EQ(ReadMap("valley").terrain.holesIndexL, (std::vector{30, 5}));
        EXPECT_EQ(ReadMap("valley").terrain.heightMapFileNameR, "");
        Ground().Touch({Dab::Paint, {0.5f, 0.5f}, 0.1f, 0.5f, 0, 1});
    });
    Save();
    ann.Do([&] {
        EXPECT_EQ(Game::Current()->files.Read("valley/heights.png"), heights.ToPng());
        EXPECT_NE(Game::Current()->files.Read("valley/weights.png"), weights.ToPng());
        // The dab reaches only from 0.4 to 0.6, within the left half, yet painting writes the
        // weights of both. The heights, which it didn't change, stay as they were.
        EXPECT_NE(ReadMap("valley").terrain.splatMapFileNameR, "");
    });
}

}  // namespace
