#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "engine/content/Scenes.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/Classes.h"
#include "game/editor/MapDraft.h"
#include "game/editor/NewMap.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorActor.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/world/map/MapFolder.h"

// The editor with as many things as a map may have.

namespace {

class FullLand {
public:
    FullLand() {
        game.Do([] { network->PlayOffline(); });
        game.Do([] { Game::Current()->scenes.Load("MainMenu"); });
        Run(3);
        game.Do([] {
            MapRecords::World map = NewMap(GameType::Defense, "Full", "Desert");
            for (int number = 0; std::ssize(map.standardActors) < Catalogue::MostThings - 20; ++number)
                map.standardActors.push_back(
                    {.UID = "rock" + std::to_string(number),
                     .AddressableId = "Crag 2",
                     .isAddressable = true,
                     .Type = "Prop",
                     .Position = {float(number % 30) * 2 - 30, 0, float(number / 30) * 4 - 60},
                     .Scale = Vector3::One});
            PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
            network->Client().SetRoomProperties({RoomKeys::MapUID.Is(map.UID)});
        });
    }

    void Open() {
        game.Do([] { Game::Current()->scenes.Load("WorldEditor"); });
        while (!Has([] { return Catalogue::instance && Catalogue::instance->Count().things > 800; }))
            game.Step(Frame);
    }
    void Run(int frames) {
        for (int frame = 0; frame < frames; ++frame)
            game.Step(Frame);
    }
    bool Has(const std::function<bool()>& condition) {
        bool has = false;
        game.Do([&] { has = condition(); });
        return has;
    }

    static constexpr float Frame = 0.011f;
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
    for (auto _ : state)
        land.game.Do([] { Company(FindFirst<EditorActor>()).LetGo(false); });
}
BENCHMARK(EditorThingsTake)->Unit(benchmark::kMillisecond);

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
