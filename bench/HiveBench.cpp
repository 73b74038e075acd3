#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "game/actors/LivingActors.h"
#include "game/match/TestMatch.h"
#include "game/match/strategist/DesertHive.h"
#include "game/match/strategist/Overmind.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"

namespace {

/// In the place of a player's defences: whatever comes near the gate dies there.
void HoldTheGate() {
    constexpr float Reach = 30;
    for (const Ref<ZelvorActor>& actor :
         livingActors->Within(TheHub().MainObjective->transform.Position(), Reach)) {
        if (actor->teamId == ZelvorActor::AlienTeam)
            Slay(*actor);
        else if (actor->CurrentHealth < actor->StartingHealth)
            actor->RestoreHealthToActor(actor->StartingHealth);
    }
}

/// Conquer in the desert, at its real pace.
class Siege {
public:
    explicit Siege(AppSettings::Difficulty difficulty)
        : player(InDesert(story, [&](AppSettings& settings) {
              settings.SetGameConfig("Conquer");
              settings.difficulty = difficulty;
          })) {
        player.game.Do(PlantDesertHive);
        story.peers.Run(0.1f);
        player.game.Do([&] {
            Overmind::instance->AttackLaunched.Listen([&] { ++attacks; });
            TheHub().StartGameBase();
        });
        player.Begins("walk -6,0,-16");
    }

    void Pass(int seconds) {
        story.peers.SetFrameRate(player.game, 30);
        for (int second = 0; second < seconds; ++second) {
            story.peers.Run(1);
            player.game.Do(HoldTheGate);
        }
    }

    /// In milliseconds, sorted.
    std::vector<double> Frames(int count) {
        std::vector<double> frames;
        for (int frame = 0; frame < count; ++frame) {
            const auto start = std::chrono::steady_clock::now();
            player.game.Get().Step(1 / 90.0f);
            frames.push_back(
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
            if (frame % 90 == 0)
                player.game.Do(HoldTheGate);
        }
        std::ranges::sort(frames);
        return frames;
    }

    void Report(benchmark::State& state) {
        player.game.Do([&] {
            state.counters["nests"] = static_cast<double>(Overmind::instance->spawners.size());
            state.counters["aliens"] = static_cast<double>(TheDirector().aliveEnemies.size());
            state.counters["attacks"] = attacks;
            if (!TheHub().IsRunning())
                state.SkipWithError("The match has ended too early");
        });
    }

    Story story;
    Story::Player& player;
    int attacks = 0;
};

/// From one nest, on Normal, after ten minutes.
void HiveGrowth(benchmark::State& state) {
    Siege siege(AppSettings::Difficulty::Normal);
    for (auto _ : state)
        siege.Pass(10 * 60);
    siege.Report(state);
}
BENCHMARK(HiveGrowth)->Name("Long/HiveGrowth")->Unit(benchmark::kSecond)->Iterations(1);

/// Minute 20 on Insane.
void ModesConquer(benchmark::State& state) {
    Siege siege(AppSettings::Difficulty::Insane);
    siege.Pass(19 * 60);
    std::vector<double> frames;
    for (auto _ : state)
        frames = siege.Frames(60 * 90);
    state.counters["99 of 100 under, ms"] = frames[frames.size() * 99 / 100];
    siege.Report(state);

    constexpr int Steps = 60 * 90;
    const auto start = std::chrono::steady_clock::now();
    siege.player.game.Do([] {
        for (int step = 0; step < Steps; ++step)
            Overmind::instance->Think();
    });
    state.counters["strategist, ms a frame"] =
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / Steps;
}
BENCHMARK(ModesConquer)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
