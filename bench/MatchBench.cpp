#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/Battlefield.h"
#include "bench/ShownGame.h"
#include "engine/content/Content.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Camera.h"
#include "engine/time/WorkShare.h"
#include "game/actors/LivingActors.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/online/service/WebApi.h"
#include "game/testing/Story.h"

namespace {

WaveManager& Director() {
    return *GameControllerBase::instance->waveManager;
}

/// How long the thread of a room's master works for each frame, while the others are stepped beside it.
class MastersFrames {
public:
    MastersFrames(Story& story, Story::Player& master) : story(story), master(master) {
        story.peers.SetFrameRate(master.game, 1e-6f);
    }

    /// In milliseconds: 99 of 100 are shorter.
    double Measure(const std::function<bool()>& isOver) {
        std::vector<double> frames;
        while (!master.Ask(isOver)) {
            story.peers.Run(FrameTime);
            const double start = ThreadSeconds();
            master.game.Step(FrameTime);
            frames.push_back((ThreadSeconds() - start) * 1000);
        }
        std::ranges::sort(frames);
        return frames[frames.size() * 99 / 100];
    }

private:
    Story& story;
    Story::Player& master;
};

/// Four players meet the last wave of the hardest difficulty, and nobody falls: from its first enemy until
/// all have fought for a while. Beside it is the time before the match, with the same players and level.
void MatchLastInsaneWave(benchmark::State& state) {
    constexpr float SecondsOfRest = 10, SecondsTogether = 20;
    Story story;
    story.desert = "Desert";
    Story::Player& ann = story.Host("Ann");
    ann.game.Do([] {
        RoomKeys::Difficulty.Write(AppSettings::Difficulty::Insane);
        GameControllerBase::instance->GetRoomPropertiesBase();
    });
    for (const char* guest : {"Ben", "Cid", "Dan"})
        std::ignore = story.Join(guest, "Ann");

    MastersFrames frames(story, ann);
    double end = ann.Ask([] { return Game::Current()->clock.Now() + SecondsOfRest; });
    state.counters["at rest, 99 of 100 under, ms"] =
        frames.Measure([&] { return Game::Current()->clock.Now() > end; });
    ann.game.Do([] {
        for (const Ref<ZelvorActor>& actor : livingActors->All())
            actor->isIndestructible = true;
        Director().startOnWaveIndex = static_cast<int>(Director().waves.size()) - 1;
        Director().gameStartCoolDown = 0;
        GameControllerBase::instance->StartGameBase();
    });
    std::size_t most = 0;
    for (auto _ : state)
        state.counters["99 of 100 under, ms"] = frames.Measure([&] {
            const std::size_t enemies = Director().aliveEnemies.size();
            most = std::max(most, enemies);
            if (enemies == 0 || Director().IsSpawningWave())
                end = Game::Current()->clock.Now() + SecondsTogether;
            return Game::Current()->clock.Now() > end;
        });
    state.counters["enemies"] = static_cast<double>(most);
}
BENCHMARK(MatchLastInsaneWave)->Name("Match/LastInsaneWave")->Unit(benchmark::kSecond)->Iterations(1);

/// The longest frames of the game's own thread, drawing included, when something is first seen in a match:
/// each kind of enemy and all that one can build, and at last the board. The driver paints nothing.
void MatchFirstSights(benchmark::State& state) {
    ShownGame shown;
    Game& game = shown.game;
    shown.Enter("Desert");
    const auto longestFrame = [&](int frames) {
        double longest = 0;
        for (int frame = 0; frame < frames; ++frame)
            longest = std::max(longest, shown.Step());
        return longest;
    };
    std::vector<std::string> kinds;
    game.Do([&] {
        const Ref<Camera> eye = CreateEmpty("Eye", {.parent = Camera::Main()->object})->Add<Camera>();
        eye->target = std::make_shared<LiveTexture>(Image(1280, 720));
        kinds = Director().enemyKinds;
        for (const StructureData& row : AppSettings::instance->structuresConfig.structures)
            if (game.content.Templates().contains(row.prefab))
                kinds.push_back(row.prefab);
    });
    longestFrame(270);

    for (auto _ : state) {
        state.counters["before, ms"] = longestFrame(270);
        double longest = 0;
        for (const std::string& kind : kinds) {
            Ref<SceneObject> made;
            game.Do([&] {
                const Transform& eyes = Camera::Main()->transform;
                made =
                    network->Create(kind, (eyes.Position() + eyes.Forward() * 12).Flat(), {}, OwnedBy::Room);
            });
            if (const double frame = longestFrame(20); frame > longest) {
                longest = frame;
                state.SetLabel("longest for " + kind);
            }
            game.Do([&] {
                if (made)
                    network->Destroy(*made);
            });
        }
        state.counters["a kind, ms"] = longest;
        game.Do([] {
            // No service answers there.
            WebApi::instance->SetHost("127.0.0.1:9");
            CoreUser::instance->CurrentUser.UserName = "Ann";
            GameControllerBase::instance->StartGameBase();
            GameControllerBase::instance->SetGameEnded(true);
        });
        state.counters["the board, ms"] = longestFrame(270);
    }
}
BENCHMARK(MatchFirstSights)->Name("Match/FirstSights")->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
