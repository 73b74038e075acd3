/*
 * Measures how long particles take to move, to meet obstacles and to become sorted patches, each
 * beside a plain loop or bare rays that do similar work. Fountains builds a floor and a grid of
 * sources, then steps the game until the particles are under way. Some benchmarks go on stepping
 * that whole game, while the others leave it still and only read its sources.
 */
#include <benchmark/benchmark.h>

#include "engine/Game.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/effects/Particles.h"
#include "engine/look/effects/Sprites.h"
#include "engine/objects/Create.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"

// What a frame of 10,000 particles from 100 sources costs the game's own thread, beside the plain loops.

namespace {

constexpr int Sources = 100, Each = 100;
constexpr float Frame = 1 / 90.0f;

struct Fountains {
    TemporaryFolder folder;
    Game game{{.contentFolder = CONTENT_FOLDER, .dataFolder = folder.Path()}};
    // Filled by Add in the order of the grid. The benchmarks that don't step the game reach the
    // particles through it.
    std::vector<Ref<Particles>> all;

    explicit Fountains(const std::vector<std::string>& meets = {}) {
        game.Do([&] {
            const Ref<SceneObject> floor = CreateEmpty("Floor", {.position = Vector3{0, -1, 0}});
            floor->transform.SetLocalScale({400, 1, 400});
            floor->Add<BoxCollider>();
            // Ten sources stand in a row, 5 apart, and the rows begin at z = 10: number 37 stands
            // at x = 35, z = 25.
            for (int i = 0; i < Sources; ++i)
                Add({float(i % 10) * 5, 0, float(i / 10) * 5 + 10}, meets);
        });
        // At 90 frames a second this is about 2.2 seconds, so sources that began empty have filled
        // before anything is timed.
        for (int frame = 0; frame < 200; ++frame)
            game.Step(Frame);
    }

    void Add(Vector3 place, const std::vector<std::string>& meets) {
        const auto prepare = [&](SceneObject& object) {
            // The reference is to the component itself and not to its entry in the list, so it
            // stays good when the list grows.
            Particles& it = *all.emplace_back(object.Add<Particles>());
            it.loops = true;
            it.rate = Each;
            it.angle = {0, 180};
            it.speed = {1, 6};
            it.gravity = it.drag = 1;
            it.meets = meets;
            it.sizeOverLife = Curve::EaseInOut(0, 0.2f, 1, 1);
            it.colourOverLife = {{{0, {1, 1, 0}}, {1, {1, 0, 0}}}, {{0.5f, 1}, {1, 0}}};
        };
        CreateEmpty("Fountain", {.position = place, .prepare = prepare});
    }
};

void ParticlesMovedByAPlainLoop(benchmark::State& state) {
    Random random(1);
    std::vector<Particle> all(Sources * Each);
    // Random ages spread the restarts over the frames; with equal ages, all particles would begin
    // again in the same one.
    for (Particle& one : all)
        one.age = random.Float();
    for (auto _ : state) {
        for (Particle& one : all) {
            // Gravity is added first, then drag takes 1/90 of the speed, as the sources have both
            // set to 1.
            one.velocity = (one.velocity + Vector3{0, -9.81f * Frame, 0}) * (1 - Frame);
            one.position += one.velocity * Frame;
            // After a second the particle is replaced whole: its age and place return to their
            // defaults, and it leaves in a random direction at a speed of 1 to 6.
            if ((one.age += Frame) > 1)
                one = {.velocity = random.OnSphere() * random.Float(1, 6)};
        }
        benchmark::DoNotOptimize(all.data());
    }
}
BENCHMARK(ParticlesMovedByAPlainLoop)->Unit(benchmark::kMicrosecond);

void ParticlesMoved(benchmark::State& state) {
    Fountains stage;
    for (auto _ : state)
        stage.game.Step(Frame);
}
BENCHMARK(ParticlesMoved)->Unit(benchmark::kMicrosecond);

void ParticlesAsBareRays(benchmark::State& state) {
    Fountains stage({"Default"});
    stage.game.Do([&] {
        // The loop runs inside a single Do, so entering it isn't timed, and the particles stand
        // still between rounds. Each ray is as long as the particle's way in one frame: at speed
        // 4.5 that is 0.05.
        for (auto _ : state)
            for (const Ref<Particles>& source : stage.all)
                for (const Particle& one : source->Alive())
                    benchmark::DoNotOptimize(
                        physics->Ray(one.position, one.velocity.Normalized(), one.velocity.Length() * Frame));
    });
}
BENCHMARK(ParticlesAsBareRays)->Unit(benchmark::kMicrosecond);

void ParticlesMovedAndBouncing(benchmark::State& state) {
    // The stage differs from that of ParticlesMoved only in what the particles meet, so the
    // difference in time is the price of meeting it.
    Fountains stage({"Default"});
    for (auto _ : state)
        stage.game.Step(Frame);
}
BENCHMARK(ParticlesMovedAndBouncing)->Unit(benchmark::kMicrosecond);

/// Sorted by the standard library, as squares of one size and colour.
void ParticlesMadePatchesByAPlainLoop(benchmark::State& state) {
    Fountains stage;
    std::vector<std::pair<float, Vector3>> order;
    for (auto _ : state) {
        order.clear();
        for (const Ref<Particles>& source : stage.all)
            for (const Particle& one : source->Alive())
                order.emplace_back(-one.position.Length(), one.position);
        // The key is the distance from the origin with its sign turned, so the farthest comes
        // first: distances 5 and 20 become -5 and -20, and -20 leads.
        std::ranges::sort(order, {}, &std::pair<float, Vector3>::first);
        std::vector<Patch> patches;
        patches.reserve(order.size());
        for (const auto& [nearness, at] : order)
            patches.push_back({{{at}, {at + Vector3::Right}, {at + Vector3{1, 1, 0}}, {at + Vector3::Up}}});
        benchmark::DoNotOptimize(patches.data());
    }
}
BENCHMARK(ParticlesMadePatchesByAPlainLoop)->Unit(benchmark::kMicrosecond);

void ParticlesMadePatches(benchmark::State& state) {
    Fountains stage;
    Sprites sprites;
    std::vector<Sprites::Band> bands;
    for (auto _ : state) {
        // Begin opens each round before the sources are added, and Sorted comes last, when all of
        // them are in.
        sprites.Begin({});
        for (const Ref<Particles>& source : stage.all)
            sprites.Add(*source, {});
        benchmark::DoNotOptimize(sprites.Sorted(bands));
    }
}
BENCHMARK(ParticlesMadePatches)->Unit(benchmark::kMicrosecond);

}  // namespace
