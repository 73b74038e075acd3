/*
 * Measures how a hive grows, and what it costs, when nobody hinders it. Siege sets up a solo
 * Conquer match and lets it run second by second; after each second Defend clears the ground
 * around the gate, heals what else stands there and keeps the player unhurt, so that the match
 * goes on. HiveGrowth reads the numbers after ten minutes and then shows the player to the hive,
 * while ModesConquer times the frames of a later minute, and the strategist by itself.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "engine/paths/Paths.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/match/TestMatch.h"
#include "game/match/strategist/Overmind.h"
#include "game/player/ZelvorPlayerController.h"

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

/// Conquer at its real pace, against a player who stands unseen at home.
class Siege {
public:
    Siege(const std::string& level, AppSettings::Difficulty difficulty)
        : player(story.Add("Ann", Story::Gear::Mouse, level)) {
        player.game.Do([&] {
            AppSettings& settings = *AppSettings::instance;
            settings.PrepareSoloMatch(level);
            settings.SetGameConfig("Conquer");
            settings.difficulty = difficulty;
            settings.CompanionUnits.clear();
        });
        story.peers.SetFrameRate(player.game, 30);
        story.peers.Run(3);
        // Listens before the match starts, so that a wave sent during the start is counted too.
        // The listener holds this object by address, so a Siege must stay where it was made.
        player.game.Do([&] {
            TheDirector().WaveStartedEvent.Listen([&] { ++attacks; });
            TheHub().StartGameBase();
        });
    }

    // Goes by single seconds because Defend has to come between them: Pass(600) clears the gate
    // 600 times.
    void Pass(int seconds) {
        for (int second = 0; second < seconds; ++second) {
            story.peers.Run(1);
            player.game.Do([this] { Defend(); });
        }
    }

    /// Aliens around a player whom they see, some seconds after he has come to that distance of their main
    /// nest.
    std::size_t DefendersAt(float metres, int seconds) {
        constexpr float Around = 40;
        player.game.Do([&] {
            const Vector3 nest = Overmind::instance->mainBase->transform.Position();
            const Vector3 gate = TheHub().MainObjective->transform.Position();
            // The place lies on the line from the nest to the gate: with 200 between them and
            // metres = 60, it is three tenths of the way. Where no point of a path is found within
            // Around, the place is used as it is.
            const Vector3 place = nest + (gate - nest) / Distance(gate, nest) * metres;
            ZelvorPlayerController::instance->MovePlayerToPosition(
                Paths::instance->NearestPoint(place, Around).value_or(place));
            // Defend turns this into visibility, so he is seen from the end of the first second of
            // Pass. Nothing sets it back, hence Report comes first in HiveGrowth.
            isSeen = true;
        });
        Pass(seconds);
        return player.Ask([&] {
            return std::ranges::count_if(TheDirector().aliveEnemies, [&](const Ref<ZelvorActor>& alien) {
                return alien && Distance(alien->transform.Position(), Senses::Feet()) < Around;
            });
        });
    }

    /// In milliseconds, sorted.
    std::vector<double> Frames(int count) {
        std::vector<double> frames;
        for (int frame = 0; frame < count; ++frame) {
            const auto start = std::chrono::steady_clock::now();
            player.game.Get().Step(1 / 90.0f);
            frames.push_back(
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
            // Once in 90 frames, which is a second of the match, as in Pass. The frame's time has
            // been taken by then, so Defend isn't part of it.
            if (frame % 90 == 0)
                player.game.Do([this] { Defend(); });
        }
        std::ranges::sort(frames);
        return frames;
    }

    void Report(benchmark::State& state) {
        player.game.Do([&] {
            state.counters["nests"] = static_cast<double>(Overmind::instance->spawners.size());
            // Few live between two attacks, since none survives at the gate.
            state.counters["most aliens"] = static_cast<double>(mostAliens);
            state.counters["attacks"] = attacks;
            if (!TheHub().IsRunning())
                state.SkipWithError("The match has ended too early");
        });
    }

    // Has to stand before player, which comes from story.Add: members are initialised in this
    // order.
    Story story;
    Story::Player& player;

private:
    void Defend() {
        HoldTheGate();
        ZelvorCharacter::Local()->isInvisible = !isSeen;
        ZelvorCharacter::Local()->isIndestructible = true;
        mostAliens = std::max(mostAliens, TheDirector().aliveEnemies.size());
    }

    int attacks = 0;
    std::size_t mostAliens = 0;
    bool isSeen = false;
};

/// From its first nests, on Normal, after ten minutes; and how it meets who then comes near.
void HiveGrowth(benchmark::State& state, const char* level) {
    Siege siege(level, AppSettings::Difficulty::Normal);
    for (auto _ : state)
        siege.Pass(10 * 60);
    siege.Report(state);
    state.counters["defenders"] = static_cast<double>(siege.DefendersAt(60, 20));
}
BENCHMARK_CAPTURE(HiveGrowth, , "PerovskiteMountains")->Name("Long/HiveGrowth/Perovskite")->Iterations(1);
BENCHMARK_CAPTURE(HiveGrowth, , "ZephyrCore")->Name("Long/HiveGrowth/ZephyrCore")->Iterations(1);

/// Minute 20 on Insane.
void ModesConquer(benchmark::State& state) {
    Siege siege("PerovskiteMountains", AppSettings::Difficulty::Insane);
    siege.Pass(19 * 60);
    std::vector<double> frames;
    for (auto _ : state)
        frames = siege.Frames(60 * 90);
    // Of 5400 sorted frames this is index 5400 * 99 / 100 = 5346, with 53 frames behind it.
    state.counters["99 of 100 under, ms"] = frames[frames.size() * 99 / 100];
    siege.Report(state);

    // As many steps as the minute had frames, with no frame of the game between them, so that the
    // time is that of Think alone. Report has already been called, so they don't change its
    // counters.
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
