/*
 * Times one touch of the ground twice over: through the editor's draft and table within a running
 * game, and on a bare GroundSheet. Both rows take the same series of dabs, so their difference is
 * what the game adds.
 */
#include <benchmark/benchmark.h>

#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Create.h"
#include "game/Classes.h"
#include "game/editor/MapTable.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/things/EditorOptions.h"
#include "game/foundation/settings/AppSettings.h"

// What it costs to touch the ground of a map once, next to the same numbers without a game around them.

namespace {

// The kinds repeat every eight numbers: from 1 on they are Smooth, Lower, Raise, Paint, Smooth,
// Raise, Raise, Paint. The place stays the same, so the dabs work on ground that earlier ones have
// changed.
GroundDab DabAcrossSeam(int number) {
    return {.kind = number % 4 == 0   ? GroundDab::Kind::Paint
                    : number % 4 == 1 ? GroundDab::Kind::Smooth
                    : number % 8 == 2 ? GroundDab::Kind::Lower
                                      : GroundDab::Kind::Raise,
            .place = {0.5f, 1},
            .radius = 0.15f,
            .force = 0.02f};
}

/// With both halves of the table, and the ray by which the tool finds its next place.
void EditorDab(benchmark::State& state) {
    // Declared before the game and so removed after it, since the game keeps its data there.
    const TemporaryFolder data;
    Game game({.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()});
    game.Do([] {
        network->PlayOffline();
        CreateEmpty("Settings")->Add<AppSettings>();
        const Ref<SceneObject> table = Create(*Template("Editor table"));
        CreateEmpty("Editor", {.prepare = [&](SceneObject& editor) {
                        editor.Add<NetworkView>();
                        editor.Add<EditorOptions>();
                        editor.Add<MapDraft>();
                        editor.Add<GroundDraft>()->table = table->Get<MapTable>();
                    }});
    });
    game.Step(0.01f);
    // The whole loop runs within one call, so entering the game isn't counted with each dab.
    game.Do([&] {
        MapDraft::instance->Open({.UID = "land", .stages = {{}}, .terrain = {.size = 1}});
        int number = 0;
        for (auto _ : state) {
            GroundDraft::instance->Touch(DabAcrossSeam(++number));
            // Part of the measured time. Its result goes unused otherwise, and the compiler could
            // drop the work.
            benchmark::DoNotOptimize(GroundDraft::instance->table->GroundAt({0, 0, 0}));
        }
    });
}
BENCHMARK(EditorDab)->Unit(benchmark::kMicrosecond);

void EditorDabPlain(benchmark::State& state) {
    GroundSheet sheet;
    int number = 0;
    for (auto _ : state)
        sheet.Apply(DabAcrossSeam(++number));
    // Reading the heights once after the loop keeps the dabs from being optimised away, at no cost
    // to each round.
    benchmark::DoNotOptimize(sheet.Heights(GroundSheet::Left));
}
BENCHMARK(EditorDabPlain)->Unit(benchmark::kMicrosecond);

}  // namespace
