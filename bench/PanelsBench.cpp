/*
 * Times the update of the panels in three cases: nothing has changed, one short text has, or a
 * text is filled with signs not used before. Each case sets up the same stage and then loops
 * inside a single Do, so that entering the game isn't counted with every iteration.
 */
#include <benchmark/benchmark.h>

#include "engine/Game.h"
#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/objects/Create.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Classes.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Text.h"
#include "engine/text/Utf8.h"

// What panels cost the game's own thread, by the example of the hand menu with its 15 cards.

namespace {

struct HandMenu {
    // Declared before the game, which is given its path: so it exists first and goes last.
    TemporaryFolder folder;
    Game game{Settings(folder.Path())};
    Ref<SceneObject> menu;

    HandMenu() {
        game.Do([&] {
            menu = Create(*Template("Example hand menu"));
            // The first update is done here, so that its cost stays out of the measured loops.
            Panels::Current().Update();
        });
    }
    static GameSettings Settings(const std::string& data) {
        GameSettings settings{.contentFolder = CONTENT_FOLDER, .dataFolder = data};
        AddPanelClasses(settings.classes);
        return settings;
    }
};

void PanelAtRest(benchmark::State& state) {
    HandMenu stage;
    stage.game.Do([&] {
        for (auto _ : state)
            Panels::Current().Update();
    });
}
BENCHMARK(PanelAtRest)->Unit(benchmark::kMicrosecond);

void PanelWithANewNumber(benchmark::State& state) {
    HandMenu stage;
    stage.game.Do([&] {
        const Ref<Text> minerals = stage.menu->FindChild("Right/Build page/Head/Minerals")->Get<Text>();
        int count = 0;
        for (auto _ : state) {
            // The number is new each time, $1, $2 and so on, so that the text really changes.
            minerals->SetText("$" + std::to_string(++count));
            Panels::Current().Update();
        }
    });
}
BENCHMARK(PanelWithANewNumber)->Unit(benchmark::kMicrosecond);

/// The first time that they are shown; later they are in the atlas.
void HundredNewChineseSigns(benchmark::State& state) {
    HandMenu stage;
    stage.game.Do([&] {
        const Ref<Text> text = stage.menu->FindChild("Right/Build page/Cards/Details/About")->Get<Text>();
        // The first of the CJK ideographs in Unicode. Ten iterations of 100 signs reach U+51E7,
        // and none comes twice.
        char32_t next = 0x4E00;
        for (auto _ : state) {
            std::u32string signs;
            for (int i = 0; i < 100; ++i)
                signs += next++;
            text->SetText(ToUtf8(signs));
            Panels::Current().Update();
        }
    });
}
BENCHMARK(HundredNewChineseSigns)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
