/*
 * Plays each kind of newcomer through a level with a range of seeds, and marks a run as failed if
 * its script doesn't reach the victory. A row of the table gives gear, aim, settings and perhaps a
 * change of gear. Learn makes a story with one player from it, seeds the dice, hands over a script
 * and waits for its end.
 */
#include <benchmark/benchmark.h>

#include "bench/OneCore.h"
#include "bench/PlayedMatch.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/Dice.h"
#include "game/tutorials/first_battle/SurvivalIntroController.h"

// The first battle, by a scripted player who knows only what is shown: it prints the seconds of each step,
// and stops where a newcomer would be lost. Then the first mission, on Easy, by who has learned no more.

namespace {

using Gear = Story::Gear;

struct Newcomer {
    const char* name;
    Gear gear;
    /// The share of shots that hit.
    float aim = 1;
    // Changes the settings before the script begins; by default it leaves them alone.
    void (*chooses)(AppSettings&) = [](AppSettings&) {};
    /// From a step on.
    Gear changesTo = gear;
    SurvivalIntroController::Task changesAt = SurvivalIntroController::Nothing;
    const char* level = CoreSceneLoader::RescueIntroScene;
};

constexpr const char* Refinery = "DesertIntro";

void BeginRefinery(AppSettings& settings) {
    settings.PrepareSoloMatch(Refinery);
    settings.difficulty = AppSettings::Difficulty::Easy;
}

// Fields left out take the defaults above, so a row without a second gear keeps its first.
const Newcomer newcomers[] = {
    {"Mouse", Gear::Mouse},
    {"Headset", Gear::Headset},
    {"MouseBadShot", Gear::Mouse, 1 / 3.0f},
    {"HeadsetBadShot", Gear::Headset, 1 / 3.0f},
    {"MouseLeftHanded", Gear::Mouse, 1, [](AppSettings& it) { it.mainHand = AppSettings::MainHand::Left; }},
    {"HeadsetLeftHanded", Gear::Headset, 1,
     [](AppSettings& it) { it.mainHand = AppSettings::MainHand::Left; }},
    {"Teleport", Gear::Headset, 1,
     [](AppSettings& it) {
         it.locomotionType = AppSettings::LocomotionType::Teleport;
         it.jetPackMode = AppSettings::JetPackMode::Disabled;
     }},
    {"ManualReloading", Gear::Headset, 1 / 3.0f,
     [](AppSettings& it) {
         it.preferredReloadMethod = AppSettings::PreferredReloadMethod::Manual;
         it.joystickTeleport = true;
     }},
    {"MouseToHeadset", Gear::Mouse, 1, [](AppSettings&) {}, Gear::Headset, SurvivalIntroController::WinDroid},
    {"HeadsetToMouse", Gear::Headset, 1, [](AppSettings&) {}, Gear::Mouse, SurvivalIntroController::Jump},
    {"RefineryByMouse", Gear::Mouse, 0.6f, BeginRefinery, Gear::Mouse, {}, Refinery},
    {"RefineryByHeadset", Gear::Headset, 0.6f, BeginRefinery, Gear::Headset, {}, Refinery},
};

void Learn(const Newcomer& newcomer, int seed, benchmark::State& state) {
    Story story;
    // The limit to one core ends with this lambda, so it covers the making of the player but not
    // the match. The written return type keeps the result a reference into the story instead of a
    // copy.
    Story::Player& player = [&]() -> Story::Player& {
        const OneCore only;
        return story.Add("Seed " + std::to_string(seed), newcomer.gear, newcomer.level);
    }();
    // Both the game's dice and the player's own luck start from the seed, before the script is
    // begun.
    player.game.Do([&] {
        *dice = Random(seed);
        player.scripted->luck = Random(seed);
        newcomer.chooses(*AppSettings::instance);
    });
    // For an aim of 1/3 the line reads "play novice 0.333333". The refinery has to be started with
    // a button, while elsewhere the script waits until the player has health.
    player.Begins(
        std::string(newcomer.level == Refinery ? "wait 4 \n press Start \n" : "until health > 0 \n") +
        "play novice " + std::to_string(newcomer.aim) + "\n patience 20 \n until shown Victory!");
    if (newcomer.changesTo != newcomer.gear) {
        story.peers.RunUntil(
            player.game,
            [&] {
                const Ref<Lessons> lessons = Lessons::instance;
                // At the step or past it, so that one gone by between two looks still counts.
                return lessons && lessons->currentStep >= lessons->StepOf(newcomer.changesAt);
            },
            300);
        player.game.Do([&] { player.scripted->body->gear = newcomer.changesTo; });
    }
    const testing::AssertionResult hasWon = player.Finishes();
    if (!hasWon)
        state.SkipWithError(hasWon.message());
}

// Twelve rows with 20 seeds each give 240 runs, registered while this constant is initialised. The
// lambda may hold a reference to its row, since the table lives as long as the program.
const bool areNewcomersRegistered = [] {
    for (const Newcomer& newcomer : newcomers)
        benchmark::RegisterBenchmark(("Long/Novice/" + std::string(newcomer.name)).c_str(),
                                     [&newcomer](benchmark::State& state) {
                                         for (auto _ : state)
                                             Learn(newcomer, static_cast<int>(state.range(0)), state);
                                     })
            ->ArgName("seed")
            ->DenseRange(1, 20)
            ->Iterations(1)
            ->Unit(benchmark::kSecond);
    return true;
}();

}  // namespace
