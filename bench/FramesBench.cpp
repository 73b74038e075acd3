/*
 * Plays long stretches of the game and reports their slow frames: the menu, the first battle,
 * whole missions, a match of two, and the editor with a full map. Each benchmark makes a
 * WatchedGame, arrives in it, drives it by scripts or by direct calls, and calls Report at the
 * end. Direct steps carry the name of a part, under which their frames are gathered, so a slow
 * frame can be laid to what was going on. Each is run once, since a single run already holds
 * thousands of frames.
 */
#include <benchmark/benchmark.h>

#include "bench/FullMap.h"
#include "bench/WatchedGame.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/menu/MainMenuController.h"
#include "game/menu/MenuPage.h"
#include "game/menu/campaign/UILevelData.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/testing/Story.h"

// A headset shows ninety pictures a second, so no frame may take longer than 11 ms of the game's own thread.
// These play the game as fast as a person does, print its longest frames with their causes, and count how
// many a minute are too long. What a loading screen hides doesn't count.

namespace {

void FramesOfHangar(benchmark::State& state) {
    using enum MainMenuController::Section;
    for ([[maybe_unused]] auto round : state) {
        WatchedGame game;
        // The opening and the half second after it share a name, such as "Campaign" or "Campaign/"
        // and the tab, so work that a page puts off to later frames is still laid to that page.
        const auto open = [&](MainMenuController::Section section, const std::string& tab) {
            const std::string part = std::string(NameOf(section)) + (tab.empty() ? "" : "/" + tab);
            game.Run(part, [&] { MainMenuController::instance->OpenTab(section, tab); });
            game.RunFor(0.5f, part);
        };
        game.Arrive(WatchedGame::Visit::Later);
        game.RunFor(2, "arrival");
        // The second visit measures the return to pages that have been opened before, which may
        // cost less than the first opening.
        for (int visit = 0; visit < 2; ++visit)
            for (const auto section : {Home, Campaign, CreateCustom, Join, Editor, Weapons, Avatar, Research,
                                       Experience, Settings, Backup}) {
                std::vector<std::string> tabs;
                // The names are copied out first and the tabs opened afterwards, since open enters
                // the game and passes frames by itself. A section without pages opens nothing.
                game.shown.game.Do([&] {
                    for (const Ref<MenuPage>& page : MainMenuController::PagesOf(section))
                        tabs.push_back(page->tab);
                });
                for (const std::string& tab : tabs)
                    open(section, tab);
                if (section != Campaign)
                    continue;
                std::vector<Ref<UILevelData>> cards;
                // Cards on pages that aren't showing are inactive, so they have to be asked for
                // expressly.
                game.shown.game.Do([&] { cards = FindAll<UILevelData>(Inactive::Include); });
                for (const Ref<UILevelData>& card : cards) {
                    const std::string part = "card of " + card->level.sceneName;
                    // Raising the event presses the card directly, without a hand that points at
                    // it.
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
        game.Arrive(WatchedGame::Visit::First);
        // The scene's name comes from the loader, so the script follows if it changes there. Play
        // begins only once the player has health.
        game.Play(
            "press Accept\npress Done\nuntil scene is " + std::string(CoreSceneLoader::RescueIntroScene) + R"(
until health > 0
play novice
)",
            300);
        game.Report(state);
    }
}
BENCHMARK(FramesOfFirstBattle)->Name("Long/FramesOfFirstBattle")->Iterations(1)->Unit(benchmark::kSecond);

/// From the hangar to the end of the match, and back.
void FramesOfMission(benchmark::State& state, const std::string& level) {
    for ([[maybe_unused]] auto round : state) {
        WatchedGame game;
        game.Arrive(WatchedGame::Visit::Later);
        // The level is chosen before the start, which isn't told of it and gets only the
        // difficulty and a flag.
        game.shown.game.Do([&] {
            MultiplayerMenu::instance->SelectLevel(level);
            MultiplayerMenu::instance->StartSinglePlayerGame(AppSettings::Difficulty::Normal, false);
        });
        // One string serves as the level to select and the scene to wait for, so the two names
        // must be the same: "Desert" gives "until scene is Desert".
        game.Play("patience 60 \n until scene is " + level + " \n until health > 0 \n wait 4 \n press Start" +
                  "\n until state is GameInProgress");
        game.PlayOn("play commander");
        game.Play("wait 10 \n leave \n wait 4");
        game.Report(state);
    }
}
// On each planet, and the one with the most aliens.
BENCHMARK_CAPTURE(FramesOfMission, Desert, "Desert")
    ->Name("Long/FramesOfMission/Desert")
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(FramesOfMission, SnowHill, "SnowHill")
    ->Name("Long/FramesOfMission/SnowHill")
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(FramesOfMission, ZephyrCore, "ZephyrCore")
    ->Name("Long/FramesOfMission/ZephyrCore")
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

/// With a friend in the same match, as its host or as a guest.
void FramesOfTwo(benchmark::State& state) {
    const std::string arrive = "until scene is Desert \n until health > 0";
    const std::string open = "patience 60 \n " + Story::IntoOwnLobby + "\n press Right/Play \n " + arrive;
    // Left open at the end: the name of the player to join is added where it is used, then the
    // wait for arrival.
    const std::string join = "patience 60 \n press \"Join a game\" \n press ";
    const std::string start = "press Start \n until state is GameInProgress \n play commander";
    const std::string follow = "until state is GameInProgress \n play shooter";
    for ([[maybe_unused]] auto round : state) {
        WatchedGame game;
        game.Arrive(WatchedGame::Visit::Later);
        // With 0 the watched player is the host, with 1 the guest. The lobby has to be open before
        // the other side tries to join, so the host's script goes first in both branches.
        if (state.range(0) == 0) {
            game.Play(open);
            // Each measured stretch of five seconds follows one named "arrival", which keeps the
            // settling out of the medians. From "alone" to "beside" grows the cost of a second
            // game on the machine, and from "beside" to "together" that of sharing a match.
            game.RunFor(4, "arrival");
            game.RunFor(5, "alone");
            // Another game on the same core costs time, too, since it takes the caches.
            game.AddFriend();
            game.RunFor(5, "arrival");
            game.RunFor(5, "beside");
            game.LetFriendPlay(join + "Ann \n" + arrive);
            game.RunFor(4, "arrival");
            game.RunFor(5, "together");
            for (const char* part : {"alone", "beside", "together"})
                state.counters[std::string(part) + "_ms"] = game.Median(part);
            // The friend's script waits for a match that only the next line starts, so it must run
            // alongside that line and be begun before it.
            game.BeginFriend(follow);
            game.Play(start, 300);
        } else {
            game.AddFriend();
            game.LetFriendPlay(open);
            game.Play(join + "Ben \n" + arrive);
            game.BeginFriend(start);
            game.Play(follow, 300);
        }
        game.Report(state);
    }
}
BENCHMARK(FramesOfTwo)
    ->Name("Long/FramesOfTwo")
    ->ArgName("guest")
    ->DenseRange(0, 1)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

/// With as many things as a map may have.
void FramesOfEditor(benchmark::State& state) {
    for ([[maybe_unused]] auto round : state) {
        WatchedGame game;
        game.Arrive(WatchedGame::Visit::Later);
        game.shown.game.Do([] { EditOwnMap(KeepFullMap()); });
        // The frames spent on loading are gathered as "opening", apart from those of the finished
        // editor.
        while (!game.Has([] { return Catalogue::instance && Catalogue::instance->Count().things > 800; }))
            game.Run("opening");
        game.RunFor(4, "opened");
        for (int stroke = 0; stroke < 6; ++stroke) {
            // Six strokes in two rows of three: stroke 4 starts at x = 0, z = 10.
            const float x = float(stroke % 3) * 16 - 16, z = float(stroke / 3) * 30 - 20;
            // One dab goes into each Run, 0.1 further along x than the last, so a stroke covers
            // 8.9, as a hand does that moves while it shapes.
            for (int dab = 0; dab < 90; ++dab)
                game.Run("shaping", [&] {
                    GroundDraft& ground = *GroundDraft::instance;
                    ground.Touch({.kind = GroundDab::Kind::Raise,
                                  .place = ground.ToSheet({x + float(dab) / 10, 0, z}),
                                  .radius = 0.1f,
                                  .force = 0.02f});
                });
            // Ending a stroke has a name of its own, which tells its cost from that of the dabs
            // before it and of the second after it.
            game.Run("end of a stroke", [] { GroundDraft::instance->EndStroke(); });
            game.RunFor(1, "after a stroke");
        }
        game.RunFor(4, "after shaping");
        game.Run("saving", [] { WorldEditor::instance->Save(); });
        game.RunFor(4, "saving");
        game.Run("leaving", [] {
            // The map has just been saved, so a change is noted to make the editor leave with
            // something unsaved.
            MapDraft::instance->NoteChange();
            WorldEditor::instance->Leave();
        });
        game.RunFor(2, "leaving");
        game.Report(state);
    }
}
BENCHMARK(FramesOfEditor)->Name("Long/FramesOfEditor")->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
