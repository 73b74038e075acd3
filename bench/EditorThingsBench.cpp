/*
 * Times what the map editor does with a nearly full map, from opening and idle frames to moving,
 * copying, deleting, joining, shaping and saving. FullLand writes such a map, starts an offline
 * game and leaves the map's id in the room; Open then loads the editor and steps frames until its
 * things are counted. Every benchmark but that of opening lets a hundred frames pass before its
 * timed loop, which keeps the work left from loading out of the result. Objects are touched inside
 * game.Do, and time passes only through game.Step.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "bench/FullMap.h"
#include "engine/content/Scenes.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/Classes.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/SnapPointController.h"
#include "game/editor/things/WayBeside.h"
#include "game/multiplayer/replication/Properties.h"

// The editor with as many things as a map may have.

namespace {

class FullLand {
public:
    /// See `KeepFullMap`.
    explicit FullLand(int ceilings = 0, int floors = 0) {
        game.Do([] { network->PlayOffline(); });
        game.Do([] { Game::Current()->scenes.Load("MainMenu"); });
        Run(3);
        // Open names no map, so this property is the one place here that tells which map to edit.
        // It has to be set before Open.
        game.Do([&] {
            network->Client().SetRoomProperties({RoomKeys::MapUID.Is(KeepFullMap(ceilings, floors))});
        });
    }

    void Open() {
        game.Do([] { Game::Current()->scenes.Load("WorldEditor"); });
        // Loading takes many frames, and the catalogue may not exist in the first of them, so the
        // instance is tested before its count. The loop has no other end: a map with 800 things or
        // fewer would keep it running.
        while (!Has([] { return Catalogue::instance && Catalogue::instance->Count().things > 800; }))
            game.Step(Frame);
    }
    void Run(int frames) {
        for (int frame = 0; frame < frames; ++frame)
            game.Step(Frame);
    }
    bool Has(const std::function<bool()>& condition) {
        bool has = false;
        // The answer leaves through the captured variable, which holds it only because Do has run
        // the condition by the time it returns.
        game.Do([&] { has = condition(); });
        return has;
    }

    static constexpr float Frame = 0.011f;
    // Declared before the game, whose settings read its path. Members are destroyed in reverse
    // order, so the folder also outlives the game.
    const TemporaryFolder data;
    Game game{{.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}};
};

void EditorThingsOpen(benchmark::State& state) {
    FullLand land;
    for (auto _ : state)
        land.Open();
}
BENCHMARK(EditorThingsOpen)->Unit(benchmark::kMillisecond)->Iterations(3);

void EditorThingsFrame(benchmark::State& state) {
    FullLand land;
    land.Open();
    land.Run(100);
    for (auto _ : state)
        land.Run(1);
}
BENCHMARK(EditorThingsFrame)->Unit(benchmark::kMillisecond);

/// Until it is known what stands on it.
void EditorThingsTake(benchmark::State& state) {
    FullLand land;
    land.Open();
    land.Run(100);
    // The Company is built anew in each round, so finding the first actor and gathering what
    // belongs to it are both in the time.
    for (auto _ : state)
        land.game.Do([] { Company(FindFirst<EditorActor>()).LetGo(false); });
}
BENCHMARK(EditorThingsTake)->Unit(benchmark::kMillisecond);

/// Until it is known where the copies of so many things go.
void EditorThingsCopy(benchmark::State& state) {
    FullLand land;
    land.Open();
    land.game.Do([&] {
        ThingGroup::Things things = FindAll<EditorActor>();
        std::erase_if(things, [](const Ref<EditorActor>& one) { return one->Thing().IsPlace(); });
        // This may only shorten the list. With fewer things than asked for, it would pad the list
        // with empty references, and Join would get them.
        things.resize(std::size_t(state.range(0)));
        if (things.size() > 1)
            ThingGroup::Join(things);
    });
    land.Run(100);
    // KeepFullMap makes a name from the id and the number of things before it: "Crag 2" and 0 give
    // "Crag 20", the first rock on a list that began empty.
    for (auto _ : state)
        land.game.Do([] { benchmark::DoNotOptimize(WayBeside(*FindByName("Crag 20")->Get<EditorActor>())); });
}
BENCHMARK(EditorThingsCopy)->Arg(1)->Arg(20)->Arg(200)->Unit(benchmark::kMillisecond);

/// A roof comes down with the only wall that holds it.
void EditorThingsFall(benchmark::State& state) {
    FullLand land(400);
    land.Open();
    land.Run(100);
    for (auto _ : state) {
        land.game.Do(
            [] { DeletedThings::instance->Delete({FindByName("Station wall0")->Get<EditorActor>()}); });
        // Only the deletion is timed. The frames after it and the undoing, which puts the wall and
        // its roof back for the next round, stay outside.
        state.PauseTiming();
        land.Run(10);
        land.game.Do([] { Deeds::instance->TakeBackLast(); });
        land.Run(10);
        state.ResumeTiming();
    }
}
BENCHMARK(EditorThingsFall)->Unit(benchmark::kMillisecond)->Iterations(5);

/// In each frame while a piece is carried along a large building.
void EditorThingsJoin(benchmark::State& state) {
    FullLand land(400);
    land.Open();
    land.Run(100);
    for (auto _ : state)
        land.game.Do([] {
            // The wall was added first and has number 0, so number 1 is the first ceiling, one of
            // 400.
            const Ref<EditorActor> floor = FindByName("Station floor1")->Get<EditorActor>();
            const Vector3 place = floor->transform.Position();
            SnapPointController::JoinFrom(floor->object, {place + Vector3{0.01f, 0, 0.01f}, {}});
        });
}
BENCHMARK(EditorThingsJoin)->Unit(benchmark::kMillisecond);

/// The longest frame while somebody shapes the land, and all things follow it, be they rocks or a building.
void EditorThingsFollow(benchmark::State& state) {
    FullLand land(0, int(state.range(0)));
    land.Open();
    land.Run(100);
    double longest = 0;
    float height = 0;
    for (auto _ : state) {
        // The height alternates, 0.1, 0, 0.1, so each round really changes the land. After three
        // rounds it ends raised, which the count of moved things below relies on; an even number
        // would end level.
        height = height > 0 ? 0 : 0.1f;
        land.game.Do([&] {
            GroundDraft& ground = *GroundDraft::instance;
            for (const float z : {-80.0f, -40.0f, 0.0f, 40.0f})
                ground.Touch({.kind = GroundDab::Kind::Level,
                              .place = ground.ToSheet({0, 0, z}),
                              .radius = 0.5f,
                              .force = 1,
                              .height = height});
            ground.EndStroke();
        });
        // The things may follow over many frames, so 200 are watched, 2.2 seconds of the game.
        // Each is timed alone, since the benchmark's own time would only give their sum.
        for (int frame = 0; frame < 200; ++frame) {
            const auto start = std::chrono::steady_clock::now();
            land.Run(1);
            const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
            longest = std::max(longest, time.count());
        }
    }
    state.counters["longest_ms"] = longest;
    land.game.Do([&] {
        // Without ceilings, KeepFullMap puts its rocks at height 0 and its floors at 0.22, so one
        // of them above 1 has been lifted by the land. This shows that the things did follow.
        state.counters["moved"] =
            double(std::ranges::count_if(FindAll<EditorActor>(), [](const Ref<EditorActor>& one) {
                return one->Thing().actor.Position.y > 1;
            }));
    });
}
BENCHMARK(EditorThingsFollow)->Unit(benchmark::kMillisecond)->Iterations(3)->Arg(0)->Arg(100)->Arg(850);

/// The longest frame while the map is written.
void EditorThingsSave(benchmark::State& state) {
    FullLand land;
    land.Open();
    land.Run(100);
    double longest = 0;
    const auto time = [&](const auto& work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        longest = std::max(
            longest,
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    };
    for (auto _ : state) {
        time([&] {
            land.game.Do([] {
                // The change is noted first so that there is something to save, and the loop below
                // has something to wait for: it runs until no change is left.
                MapDraft::instance->NoteChange();
                WorldEditor::instance->Save();
            });
        });
        while (land.Has([] { return MapDraft::instance->HasChanges(); }))
            time([&] { land.Run(1); });
        // What follows it counts, too.
        for (int frame = 0; frame < 20; ++frame)
            time([&] { land.Run(1); });
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(EditorThingsSave)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
