#include <benchmark/benchmark.h>
#include <filament/RenderableManager.h>
#include <filament/Scene.h>
#include <filament/Texture.h>
#include <filament/TransformManager.h>

#include <deque>

#include "bench/Battlefield.h"
#include "engine/animation/Animator.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/look/CardNumbers.h"
#include "engine/look/Posing.h"
#include "engine/look/SceneView.h"
#include "engine/look/Store.h"
#include "engine/maths/Random.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/StaticBatch.h"
#include "engine/scenery/Sun.h"
#include "engine/time/WorkShare.h"

// What drawing a battle takes of the game's own thread, with three cascades of shadows and all effects on.
// The time is that thread's alone; the driver's, which a graphics card would mostly take over, is waited for
// between the frames. Beside it, the bare library draws the same meshes with bones that were posed before.

namespace {

constexpr int Units = 300, Props = 2000, Frames = 500;

/// A processor would need seconds to paint each frame, so its driver is told to take the calls and do
/// nothing. It reads this only once in a program. With a thread of its own it would crash then.
[[maybe_unused]] const int idleDriver = setenv("GALLIUM_NOOP", "1", 0) + setenv("GALLIUM_THREAD", "0", 0);

/// 200 m of props, and an army in the middle of them that a soldier at its back has all in view.
struct Battle {
    explicit Battle(bool isBatched) {
        game.Do([&] {
            Random dice(1);
            CreateEmpty("Sun", {.rotation = Quaternion::Euler(25, 140, 0)})->Add<Sun>();
            camera = CreateEmpty("Eye", {.position = Vector3{0, 4, -55}})->Add<Camera>();
            camera->target = std::make_shared<LiveTexture>(Image(1280, 720));

            const Ref<SceneObject> land = CreateEmpty("Land");
            if (isBatched)
                land->Add<StaticBatch>();
            const char* const props[] = {"outcrop", "crate", "barrier", "mineral", "egg"};
            for (int i = 0; i < Props; i++)
                Add(props[i % 5], {dice.Float(-100, 100), 0, dice.Float(-100, 100)})->object.SetParent(land);
            const char* const kinds[] = {"droid", "runner", "droid", "scorpion"};
            for (int i = 0; i < Units; i++) {
                const Ref<Model> unit = Add(kinds[i % 4], {dice.Float(-20, 20), 0, dice.Float(-35, 40)});
                unit->object.Add<Skeleton>()->model = unit->name;
                unit->object.Add<Animator>()->Play("walk", dice.Float(0, 0.5f));
                units.push_back(unit);
            }
        });
    }

    Ref<Model> Add(const char* name, Vector3 place) {
        const Ref<Model> model = CreateEmpty(name, {.position = place})->Add<Model>();
        model->name = {name};
        return models.emplace_back(model);
    }

    void March() {
        game.Do([&] {
            for (const Ref<Model>& unit : units)
                unit->transform.SetPosition(unit->transform.Position() + Vector3::Forward * FrameTime);
        });
        game.Step(FrameTime);
    }

    Renderer renderer;
    TemporaryFolder data;
    Game game{GameSettings{.contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}};
    Ref<Camera> camera;
    std::vector<Ref<Model>> models, units;
};

struct TimedView : SceneView {
    using SceneView::SceneView;

    void Present() override {
        const double start = ThreadSeconds();
        SceneView::Present();
        seconds = ThreadSeconds() - start;
    }

    double seconds = 0;
};

void DrawBattle(benchmark::State& state, bool isBatched) {
    Battle battle(isBatched);
    std::unique_ptr<TimedView> view;
    battle.game.Do([&] { view = std::make_unique<TimedView>(battle.renderer); });
    battle.March();
    for (auto _ : state) {
        battle.renderer.Library().flushAndWait();
        battle.March();
        state.SetIterationTime(view->seconds);
    }
    if (battle.game.log.Count(LogLevel::Error) > 0)
        state.SkipWithError("not all of the battle was drawn");
    battle.game.Do([&] { view.reset(); });
}

void DrawingBattle(benchmark::State& state) {
    DrawBattle(state, true);
}
BENCHMARK(DrawingBattle)->Iterations(Frames)->UseManualTime()->Unit(benchmark::kMicrosecond);

void DrawingBattleUnbatched(benchmark::State& state) {
    DrawBattle(state, false);
}
BENCHMARK(DrawingBattleUnbatched)->Iterations(Frames)->UseManualTime()->Unit(benchmark::kMicrosecond);

/// One thing of the library for a model, at its coarsest level so that the driver is done soon.
struct BareThing {
    BareThing(Store& store, Model& model)
        : entity(store.engine), place(PlaceOnCard(model.transform.World())) {
        const LoadedMesh& mesh = *store.MeshOf(model.name);
        filament::RenderableManager::Builder builder(mesh.parts.size());
        for (std::size_t i = 0; i < mesh.parts.size(); i++) {
            const LoadedMesh::Range range = mesh.levels.back()[i];
            builder.geometry(i, filament::RenderableManager::PrimitiveType::TRIANGLES, mesh.points.get(),
                             mesh.triangles.get(), range.first, range.count);
            builder.material(i, paints.emplace_back(store.paints.Of(mesh.parts[i].material))->mix.get());
        }
        if (model.object.Get<Skeleton>()) {
            bones.resize(mesh.bones.size());
            builder.skinning(bones.size());
        }
        builder.boundingBox(mesh.box).castShadows(true).receiveShadows(true).build(store.engine, entity);
        Move(store.engine);
        store.world.addEntity(entity);
    }

    void Move(filament::Engine& engine) const {
        engine.getTransformManager().setTransform(engine.getTransformManager().getInstance(entity), place);
        filament::RenderableManager& things = engine.getRenderableManager();
        if (!bones.empty())
            things.setBones(things.getInstance(entity), bones.data(), bones.size());
    }

    std::vector<std::shared_ptr<const LoadedPaint>> paints;
    OwnedEntity entity;
    filament::math::mat4f place;
    std::vector<filament::math::mat4f> bones;
};

void DrawingBattleBare(benchmark::State& state) {
    Battle battle(false);
    battle.game.Do([&] {
        Store store(battle.renderer);
        std::deque<BareThing> things;
        for (const Ref<Model>& model : battle.models)
            things.emplace_back(store, *model);
        const LoadedTexture target = store.textures.Of(battle.camera->target, Textures::Holds::Colours);
        Sight sight = Sight::Through(*battle.camera, battle.camera->transform.World(), 1280, 720);
        battle.renderer.SetHeavens(*HeavensWatch().Now(store.enoughForSky, [](const auto&) { return true; }));
        battle.renderer.DrawInto(*target, sight, {});
        for (auto _ : state) {
            store.engine.flushAndWait();
            const double start = ThreadSeconds();
            for (std::size_t i = Props; i < things.size(); i++)
                things[i].Move(store.engine);
            battle.renderer.DrawInto(*target, sight, {});
            state.SetIterationTime(ThreadSeconds() - start);
        }
    });
}
BENCHMARK(DrawingBattleBare)->Iterations(Frames)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
