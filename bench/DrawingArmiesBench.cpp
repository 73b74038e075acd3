/*
 * Measures the time that the game's thread spends on drawing a battle for two eyes. The battle is
 * set up before the camera and runs for a while before the timing starts; then each iteration
 * steps the game untimed and times the drawing alone. The single times are kept as well, for the
 * median and the slow end, and a last count tells how many units were there and in sight.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/Battlefield.h"
#include "bench/ShownGame.h"
#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Drawn.h"
#include "engine/time/WorkShare.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorActor.h"
#include "game/gallery/battle/Skirmish.h"

namespace {

constexpr int EyeWidth = 1832, EyeHeight = 1920;

/// As headsets have them, at the height of a man who stands.
std::array<EyePicture, 2> BothEyes() {
    // The two are mirror images: 0.064 apart, each with the wider edge of 1.2 on its outer side
    // and 1 towards the nose.
    std::array<EyePicture, 2> eyes;
    for (std::size_t i = 0; i < eyes.size(); ++i) {
        const float side = i == 0 ? -1 : 1;
        eyes[i] = {.texture = std::uint32_t(1'000'000 + i),  // no driver looks for it
                   .width = EyeWidth,
                   .height = EyeHeight,
                   .position = {0.032f * side, 1.7f, 0},
                   .left = i == 0 ? -1.2f : -1,
                   .right = i == 0 ? 1 : 1.2f,
                   .bottom = -1.15f,
                   .top = 1};
    }
    return eyes;
}

/// What it takes of the game's own thread to draw a level for both eyes of a player before whom armies of so
/// many units fight.
void DrawingArmies(benchmark::State& state) {
    const std::array<EyePicture, 2> eyes = BothEyes();
    ShownGame shown;
    shown.Enter("Desert");
    shown.game.Do([&] {
        // The direction is made level first, so that a camera looking up or down doesn't put the
        // armies into the air or the ground.
        const Matrix eye = Camera::Main()->transform.World();
        const Vector3 ahead = eye.forward.Flat().Normalized();
        Create(*Template("Skirmish"),
               {.position = eye.origin + ahead * 40, .rotation = Quaternion::Look(ahead)})
            ->Get<Skirmish>()
            ->Resize(int(state.range(0)));
    });
    // Ten seconds of battle. The last 49 frames are drawn too, so that what is done at the first
    // drawing stays out of the times.
    for (int frame = 0; frame < 900; ++frame) {
        shown.game.Step(FrameTime);
        if (frame > 850)
            shown.game.Do([&] { shown.view->DrawEyes(eyes); });
    }

    std::size_t units = 0, seen = 0;
    std::vector<double> times;
    for (auto _ : state) {
        // Kept out of the time, which starts below.
        shown.game.Step(FrameTime);
        const double start = ThreadSeconds();
        shown.game.Do([&] { shown.view->DrawEyes(eyes); });
        times.push_back(ThreadSeconds() - start);
        state.SetIterationTime(times.back());
    }
    shown.game.Do([&] {
        // Looks at the state after the last frame. A unit counts as seen as soon as one of its
        // drawn parts is.
        for (const Ref<ZelvorActor>& actor : livingActors->All()) {
            ++units;
            seen += std::ranges::any_of(actor->object.GetAllBelow<Drawn>(),
                                        [](const Ref<Drawn>& one) { return one->IsSeen(); });
        }
    });
    // The picks below go by position, so the times must be in order. Of 300, the median is at
    // index 150 and the other at 297, which leaves two longer ones.
    std::ranges::sort(times);
    state.counters["median, ms"] = times[times.size() / 2] * 1000;
    state.counters["99 of 100 under, ms"] = times[times.size() * 99 / 100] * 1000;
    state.counters["units"] = double(units);
    state.counters["in sight"] = double(seen);
    if (shown.game.log.Count(LogLevel::Error) > 0)
        state.SkipWithError("not all of the battle was drawn");
}
BENCHMARK(DrawingArmies)->Arg(300)->Iterations(300)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
