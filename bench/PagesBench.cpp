#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/ShownGame.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/MenuPage.h"

// The longest frame after each of the menu's pages is opened for the first time, in milliseconds of the
// game's own thread: what one feels as a halt.

namespace {

using Section = MainMenuController::Section;

void Pages(benchmark::State& state) {
    for ([[maybe_unused]] auto round : state) {
        ShownGame shown;
        for (const Section section :
             {Section::Home, Section::Campaign, Section::CreateCustom, Section::Join, Section::Editor,
              Section::Weapons, Section::Avatar, Section::Research, Section::Experience, Section::Settings}) {
            std::vector<std::string> tabs;
            shown.game.Do([&] {
                for (const Ref<MenuPage>& page : MainMenuController::PagesOf(section))
                    tabs.push_back(page->tab);
            });
            for (const std::string& tab : tabs) {
                shown.game.Do([&] { MainMenuController::instance->OpenTab(section, tab); });
                double longest = 0;
                for (int frame = 0; frame < 60; ++frame)
                    longest = std::max(longest, shown.Step());
                state.counters[std::string(NameOf(section)) + (tab.empty() ? "" : "/" + tab)] = longest;
            }
        }
    }
}
BENCHMARK(Pages)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
