/*
 * Measures a whole frame under mixed load: the game's own step, then path searches, rays and bones
 * in the same world. The world is filled and run for FramesBefore frames ahead of the timed loop,
 * so setting it up doesn't enter the result.
 */
#include <benchmark/benchmark.h>

#include "bench/Battlefield.h"
#include "bench/EmptyGame.h"
#include "engine/animation/Skeleton.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"

namespace {

/// One frame with agents, ways, rays and bones at once. Its CPU time is that of the game's own thread.
void AllBodiesTogether(benchmark::State& state) {
    EmptyGame stage;
    std::vector<Ref<Skeleton>> skeletons;
    stage.game.Do([&] {
        AddWalkingGround();
        AddTravellers();
        AddLand();
        skeletons = AddCreatures();
    });
    for (int i = 0; i < FramesBefore; ++i)
        stage.game.Step(FrameTime);

    const std::vector<WayQuestion> questions = Questions();
    const std::vector<Ray> rays = Looks();
    std::size_t asked = 0, frames = 0;
    for (auto _ : state) {
        stage.game.Step(FrameTime);
        stage.game.Do([&] {
            // The total asked so far is held against the share due by this frame, so remainders
            // carry over: with 120 questions per 90 frames, frame 1 asks one, frame 2 one and
            // frame 3 two.
            for (++frames; asked < frames * QueryCount / 90; ++asked) {
                const WayQuestion& question = questions[asked % questions.size()];
                benchmark::DoNotOptimize(Paths::instance->Find(question.from, question.to));
            }
            for (const Ray& ray : rays)
                benchmark::DoNotOptimize(physics->Ray(ray.from, ray.direction, RayLength));
            for (const Ref<Skeleton>& skeleton : skeletons)
                benchmark::DoNotOptimize(skeleton->MeshPlaces());
        });
    }
}
BENCHMARK(AllBodiesTogether)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(500);

}  // namespace
