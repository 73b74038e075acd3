#include <benchmark/benchmark.h>
#include <filament/Engine.h>

#include <cstdio>
#include <stdexcept>

#include "bench/Battlefield.h"
#include "bench/FullMap.h"
#include "bench/LongFrames.h"
#include "bench/ShownGame.h"
#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/paths/Paths.h"
#include "engine/scenery/GameScreen.h"
#include "game/Pace.h"
#include "game/editor/MapDraft.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/MenuPage.h"
#include "game/menu/campaign/UILevelData.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/scripted/Script.h"

// A headset shows ninety pictures a second, so no frame may take longer than 11 ms of the game's own thread.
// These play the game as fast as a person does, print its longest frames with their causes, and count how
// many a minute are too long. What a loading screen hides doesn't count.

namespace {

/// The first one begins with terms and settings, which lead into the first battle.
enum class Visit { First, Later };

class WatchedGame {
public:
    WatchedGame() {
        // As when somebody plays.
        shown.game.Do([] {
            Paths::instance->waitsForTiles = false;
            gameScreen->spreadsLoading = true;
        });
    }

    /// In the hangar, on the way that every start of the game takes.
    void Arrive(Visit visit) {
        shown.game.Do([&] {
            if (visit == Visit::Later)
                DefaultSettingsPanel::Skip();
            Game::Current()->scenes.Load("SceneLoader");
        });
        Play("until scene is MainMenu", 60);
        Watch();
    }
    void Watch() { isWatching = true; }
    void Run(const std::string& part, const std::function<void()>& deed = {}) {
        constexpr int FrameRate = 90;
        pace.Await(FrameRate);
        pace.Begin();
        shown.renderer.Library().flushAndWait();
        const auto frame = [&] {
            if (deed)
                shown.game.Do(deed);
            shown.game.Step(FrameTime);
        };
        if (!isWatching || Has([] { return gameScreen->isCovered; }))
            return frame();
        frames.Run(frame, part);
        ++watched;
    }
    void RunFor(float seconds, const std::string& part) {
        for (float left = seconds; left > 0; left -= FrameTime)
            Run(part);
    }
    bool Has(const std::function<bool()>& condition) {
        bool has = false;
        shown.game.Do([&] { has = condition(); });
        return has;
    }
    /// Until the script ends, or so many seconds of it have been watched.
    void Play(const std::string& text, float atMost) {
        Ref<ScriptedPlayer> player;
        shown.game.Do([&] {
            player = ScriptedPlayer::Seat(ScriptedPlayer::Gear::Mouse);
            player->print = [](const std::string& line) { std::puts(line.c_str()); };
            player->Perform(Script(text, "frames").PlayedBy(*player));
        });
        while (player->IsBusy() && float(watched) * FrameTime < atMost)
            Run(Now());
        if (!player->IsBusy() && !player->Failure().empty())
            throw std::runtime_error(player->Failure());
    }
    void Report(benchmark::State& state) const {
        const double minutes = double(watched) * FrameTime / 60;
        std::printf("%s\n", frames.Told().c_str());
        state.counters["longest_ms"] = frames.Longest();
        state.counters["over_8_a_minute"] = frames.Over(8) / minutes;
        state.counters["over_11_a_minute"] = frames.Over(11) / minutes;
    }

    ShownGame shown{nullptr, true};

private:
    std::string Now() {
        std::string scene;
        shown.game.Do([&] { scene = Game::Current()->scenes.Active().Name(); });
        return scene;
    }

    Pace pace;
    LongFrames frames;
    int watched = 0;
    bool isWatching = false;
};

void FramesOfHangar(benchmark::State& state) {
    using enum MainMenuController::Section;
    for ([[maybe_unused]] auto round : state) {
        WatchedGame game;
        const auto open = [&](MainMenuController::Section section, const std::string& tab) {
            const std::string part = std::string(NameOf(section)) + (tab.empty() ? "" : "/" + tab);
            game.Run(part, [&] { MainMenuController::instance->OpenTab(section, tab); });
            game.RunFor(0.5f, part);
        };
        game.Arrive(Visit::Later);
        game.RunFor(2, "arrival");
        for (int visit = 0; visit < 2; ++visit)
            for (const auto section : {Home, Campaign, CreateCustom, Join, Editor, Weapons, Avatar, Research,
                                       Experience, Settings, Backup}) {
                std::vector<std::string> tabs;
                game.shown.game.Do([&] {
                    for (const Ref<MenuPage>& page : MainMenuController::PagesOf(section))
                        tabs.push_back(page->tab);
                });
                for (const std::string& tab : tabs)
                    open(section, tab);
                if (section != Campaign)
                    continue;
                std::vector<Ref<UILevelData>> cards;
                game.shown.game.Do([&] { cards = FindAll<UILevelData>(Inactive::Include); });
                for (const Ref<UILevelData>& card : cards) {
                    const std::string part = "card of " + card->level.sceneName;
                    game.Run(part, [&] { card->object.Get<Button>()->Pressed.Raise(); });
                    game.RunFor(0.5f, part);
                }
            }
        game.Report(state);
    }
}
BENCHMARK(FramesOfHangar)->Name("Long/FramesOfHangar")->Iterations(1)->Unit(benchmark::kSecond);

void FramesOfFirstBattle(benchmark::State& state) {
    for ([[maybe_unused]] auto round : state) {
        WatchedGame game;
        game.Arrive(Visit::First);
        game.Play(R"(
press Accept
press Done
until scene is f0f2e17e-c61c-4277-a6c1-40ea7f5a2d8d
until health > 0
play novice
)",
                  300);
        game.Report(state);
    }
}
BENCHMARK(FramesOfFirstBattle)->Name("Long/FramesOfFirstBattle")->Iterations(1)->Unit(benchmark::kSecond);

void FramesOfMission(benchmark::State& state) {
    for ([[maybe_unused]] auto round : state) {
        WatchedGame game;
        game.Arrive(Visit::Later);
        game.Play(R"(
press "Custom game"
press Right/Play
until scene is Desert
until health > 0
wait 4
press Start
until state is GameInProgress
play commander
)",
                  180);
        game.Report(state);
    }
}
BENCHMARK(FramesOfMission)->Name("Long/FramesOfMission")->Iterations(1)->Unit(benchmark::kSecond);

/// With as many things as a map may have.
void FramesOfEditor(benchmark::State& state) {
    for ([[maybe_unused]] auto round : state) {
        WatchedGame game;
        game.shown.game.Do([] {
            network->PlayOffline({.properties = {RoomKeys::MapUID.Is(KeepFullMap())}});
            network->LoadScene("WorldEditor");
        });
        game.Watch();
        while (!game.Has([] { return Catalogue::instance && Catalogue::instance->Count().things > 800; }))
            game.Run("opening");
        game.RunFor(4, "opened");
        for (int stroke = 0; stroke < 6; ++stroke) {
            const float x = float(stroke % 3) * 16 - 16, z = float(stroke / 3) * 30 - 20;
            for (int dab = 0; dab < 90; ++dab)
                game.Run("shaping", [&] {
                    GroundDraft& ground = *GroundDraft::instance;
                    ground.Touch({.kind = GroundDab::Kind::Raise,
                                  .place = ground.ToSheet({x + float(dab) / 10, 0, z}),
                                  .radius = 0.1f,
                                  .force = 0.02f});
                });
            game.Run("end of a stroke", [] { GroundDraft::instance->EndStroke(); });
            game.RunFor(1, "after a stroke");
        }
        game.RunFor(4, "after shaping");
        game.Run("saving", [] { WorldEditor::instance->Save(); });
        game.RunFor(4, "saving");
        game.Report(state);
    }
}
BENCHMARK(FramesOfEditor)->Name("Long/FramesOfEditor")->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
