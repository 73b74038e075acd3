#include <benchmark/benchmark.h>
#include <filament/Engine.h>

#include <thread>

#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/look/Renderer.h"
#include "engine/look/SceneView.h"
#include "engine/look/effects/EffectsView.h"
#include "engine/objects/Create.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Shape.h"
#include "engine/time/WorkShare.h"
#include "engine/video/VideoPlayer.h"
#include "game/Classes.h"
#include "game/effects/animators/MoveThisObject.h"
#include "game/effects/culling/OcclusionGroup.h"
#include "game/effects/culling/OcclusionManager.h"
#include "game/effects/glows/DoomGlow.h"
#include "game/effects/glows/DoomGlowManager.h"
#include "game/spares/scenery/CreateDecalMesh.h"

// What 100 glows, 20 decals of 12 by 12 corners that follow over dunes, 50 volumes and a 720p clip take of
// the game's thread in a frame, drawing included. Beside it stand the same dunes with nothing on them.

namespace {

constexpr float SceneryFrame = 1 / 90.0f;

Vector3 SpotOf(int number) {
    return {float(number % 10) * 4 - 18, 4, float(number / 10) * 4 + 8};
}

void AddGlows() {
    CreateEmpty("Glows", {.prepare = [](SceneObject& root) {
                    root.Add<BuiltMesh>()->material = {"glow"};
                    root.Add<DoomGlowManager>();
                    for (int i = 0; i < 100; ++i)
                        CreateEmpty("Glow", {.parent = root, .position = SpotOf(i)})->Add<DoomGlow>();
                }});
}

void AddDecals() {
    for (int i = 0; i < 20; ++i)
        CreateEmpty("Ring", {.position = SpotOf(i), .prepare = [](SceneObject& object) {
                                 object.Add<MoveThisObject>()->amplitude = 2;
                                 CreateDecalMesh& decal = *object.Add<CreateDecalMesh>();
                                 decal.possibleDecals = {Template("Ring mark")->Get<Decal>()};
                                 decal.raycastingOptions.castDirection = -Vector3::Up;
                                 decal.justSpawnOnce = false;
                             }});
}

void AddVolumes() {
    for (int i = 0; i < 50; ++i) {
        const Ref<SceneObject> cave = CreateEmpty("Cave", {.position = SpotOf(i)});
        const Ref<OcclusionManager> volume = cave->Add<OcclusionManager>();
        volume->masterGroup = cave->Add<OcclusionGroup>();
        volume->masterGroup->occlusionVolumes = {volume};
    }
}

void AddClip() {
    const Ref<SceneObject> screen = CreateEmpty("Screen", {.position = Vector3{0, 2, 3}});
    screen->Add<Shape>()->material = {"flat"};
    const Ref<VideoPlayer> player = screen->Add<VideoPlayer>();
    player->clip = {"army"};
    player->loops = true;
    player->Play();
}

void Scenery(benchmark::State& state, std::vector<void (*)()> parts) {
    Renderer renderer;
    TemporaryFolder data;
    Game game{{.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}};
    std::unique_ptr<SceneView> view;
    game.Do([&] {
        Create(*Template("Desert land")->FindChild("Dunes"));
        CreateEmpty("Eye", {.position = Vector3{0, 2, 0}})->Add<Camera>();
        for (const auto add : parts)
            add();
        CreateEmpty("Monitor", {.position = Vector3{0, 2, 0}})->Add<Camera>()->target =
            std::make_shared<LiveTexture>(Image(1280, 720));
        view = std::make_unique<SceneView>(renderer);
        view->layers.push_back(std::make_unique<EffectsView>(renderer));
    });
    // The volumes begin to look after two seconds.
    for (int frame = 0; frame < 200; ++frame)
        game.Step(SceneryFrame);
    for (auto _ : state) {
        renderer.Library().flushAndWait();
        // The clip is decoded meanwhile, as it is between real frames.
        std::this_thread::sleep_for(std::chrono::milliseconds(4));
        const double start = ThreadSeconds();
        game.Step(SceneryFrame);
        state.SetIterationTime(ThreadSeconds() - start);
    }
    if (game.log.Count(LogLevel::Error) + game.log.Count(LogLevel::Warning) > 0)
        state.SkipWithError("not all of it was shown");
    game.Do([&] { view.reset(); });
}

void AsFrames(benchmark::internal::Benchmark* bench) {
    bench->Iterations(360)->UseManualTime()->Unit(benchmark::kMicrosecond);
}

BENCHMARK_CAPTURE(Scenery, Bare, {})->Apply(AsFrames);
BENCHMARK_CAPTURE(Scenery, Glows, {AddGlows})->Apply(AsFrames);
BENCHMARK_CAPTURE(Scenery, Decals, {AddDecals})->Apply(AsFrames);
BENCHMARK_CAPTURE(Scenery, Clip, {AddClip})->Apply(AsFrames);
BENCHMARK_CAPTURE(Scenery, All, {AddGlows, AddDecals, AddVolumes, AddClip})->Apply(AsFrames);

}  // namespace
