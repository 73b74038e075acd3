#include <benchmark/benchmark.h>

#include "engine/content/Scenes.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Canvas.h"
#include "engine/time/Routine.h"
#include "engine/time/WorkShare.h"
#include "game/Classes.h"
#include "game/actors/LivingActors.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/player/ZelvorPlayerController.h"

// What the displays add to a frame among so many units, their layout included: "None" has neither HUD nor
// menu, "Closed" only the closed menu, "Open" has HUD, radar and the open map. The armies are at peace, so
// that all three have the same work beside it.

namespace {

enum class Displays { None, Closed, Open };

void CommandDisplays(benchmark::State& state, Displays displays) {
    constexpr float Frame = 1 / 90.0f;
    const TemporaryFolder data;
    Game game({.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()});
    game.Do([&] { game.scenes.Load("Desert"); });
    for (int frame = 0; frame < 180; ++frame)
        game.Step(Frame);
    game.Do([&] {
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        for (int i = 0; i < state.range(0); ++i)
            network->Create("CombatDroid",
                            rig.transform.Position() + Vector3{float(i % 20 - 10), 0, float(i / 20)} * 1.2f,
                            {});
        ContextualUIController& menu = *ContextualUIController::instance;
        rig.HUD->object.SetActive(displays == Displays::Open);
        menu.object.SetActive(displays != Displays::None);
        if (displays == Displays::Open) {
            rig.OpenContextualUI(true, true);
            menu.ShowPanel(menu.mapPanel);
        }
    });
    for (auto _ : state) {
        const double start = ThreadSeconds();
        game.Step(Frame);
        game.Do([] {
            for (const Ref<Canvas>& canvas : FindAll<Canvas>())
                canvas->Update();
        });
        state.SetIterationTime(ThreadSeconds() - start);
    }
    game.Do([&] { state.counters["actors"] = double(livingActors->All().size()); });
    if (game.log.Count(LogLevel::Error) > 0)
        state.SkipWithError("the game logged an error");
}

void WithAndWithoutUnits(benchmark::internal::Benchmark* bench) {
    bench->Arg(0)->Arg(300)->Iterations(1800)->UseManualTime()->Unit(benchmark::kMicrosecond);
}

BENCHMARK_CAPTURE(CommandDisplays, None, Displays::None)->Apply(WithAndWithoutUnits);
BENCHMARK_CAPTURE(CommandDisplays, Closed, Displays::Closed)->Apply(WithAndWithoutUnits);
BENCHMARK_CAPTURE(CommandDisplays, Open, Displays::Open)->Apply(WithAndWithoutUnits);

}  // namespace
