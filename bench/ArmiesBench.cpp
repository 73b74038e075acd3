/*
 * Times a large battle frame by frame, once with real units and once with bare agents, bodies and
 * skeletons that make no decisions. Both fill a game inside `game.Do` and hand it to
 * `MeasureFrames`, which steps it and adds the 99th percentile to the mean that the library
 * reports. `BusyBase` is an optional second load, which builds itself on its first frame and then
 * replaces a wall every second. The battle in a shared room is measured differently:
 * `SharedBattle` runs it whole, and its outcome becomes the counters.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "bench/Battlefield.h"
#include "bench/EmptyGame.h"
#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/RigidBody.h"
#include "game/Classes.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorStructure.h"
#include "game/gallery/battle/Skirmish.h"
#include "game/units/testing/SharedBattle.h"

namespace {

// 5400 frames, which are 60 seconds at 90 frames a second. `ArmiesBare` runs a third of them, 1800
// frames or 20 seconds.
constexpr int BattleFrames = 60 * 90;
constexpr float LevelPhysicsStep = 0.006f;

/// Steps the game for a minute, and reports the mean and the slow frames.
void MeasureFrames(benchmark::State& state, Game& game) {
    game.clock.physicsStep = LevelPhysicsStep;
    std::vector<double> milliseconds;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        game.Step(FrameTime);
        milliseconds.push_back(
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(milliseconds);
    // The times must be sorted for this index to be a percentile. With 5400 frames it is 5346, so
    // 53 frames were slower or equal. The division rounds down, which keeps the index inside the
    // vector for any run of at least one frame.
    state.counters["99 of 100 under, ms"] = milliseconds[milliseconds.size() * 99 / 100];
}

/// 40 turrets, 10 missile launchers, 8 extractors and 60 walls, one of which is lost and built anew in every
/// second. None can be destroyed, or the load would shrink.
class BusyBase : public Component {
public:
    static void Describe(ClassOf<BusyBase>&) {}

private:
    void OnFirstFrame() override {
        // Two rows of 20, four metres apart, with x from -38 to 38: the first row at z 4, the
        // second at z 0.
        for (int i = 0; i < 40; ++i)
            Build("Turret", {float(i % 20) * 4 - 38, 0, i < 20 ? 4.0f : 0});
        for (int i = 0; i < 10; ++i)
            Build("SAM", {float(i) * 8 - 36, 0, -4});
        for (int i = 0; i < 8; ++i) {
            // The minerals are put down before the extractor that stands on the same spot.
            Create(*Template("Minerals"), {.position = Vector3{float(i) * 10 - 35, 0, -14}});
            Build("MineralExtractor", {float(i) * 10 - 35, 0, -14});
        }
        // Four rows of 15, with every second row shifted by half a gap. Wall 20 is number 5 of row
        // 1: x is 40 - 56 + 4 = -12 and z is 9 + 6 = 15.
        for (int i = 0; i < 60; ++i)
            walls.push_back(
                Build("Wall", {float(i % 15) * 8 - 56 + float(i / 15 % 2) * 4, 0, 9 + float(i / 15) * 6}));
        Repeat(1, 1, &BusyBase::ReplaceWall);
    }
    static Ref<SceneObject> Build(const std::string& name, Vector3 place) {
        const Ref<SceneObject> made = Create(*Template(name), {.position = place});
        made->Get<ZelvorStructure>()->isIndestructible = true;
        made->Get<ZelvorStructure>()->ActivateStructure();
        return made;
    }
    void ReplaceWall() {
        // The place is copied before the wall is destroyed. The oldest wall goes and its successor
        // joins the back of the list at the mirrored x, so the list stays at 60 and each wall gets
        // its turn.
        const Vector3 place = walls.front()->transform.Position();
        walls.front()->Destroy();
        walls.erase(walls.begin());
        walls.push_back(Build("Wall", {-place.x, 0, place.z}));
    }

    std::vector<Ref<SceneObject>> walls;
};

/// So many real units fight, and the dead are replaced. Nothing is drawn, so all of them count as seen.
void Armies(benchmark::State& state) {
    // Declared before the game, so it is destroyed after it, and the game has its data folder for
    // its whole life.
    const TemporaryFolder data;
    GameSettings settings;
    settings.classes = AllClasses();
    settings.contentFolder = CONTENT_FOLDER;
    settings.dataFolder = data.Path();
    Game game(settings);
    game.Do([&] {
        Paths::instance->waitsForTiles = false;
        Create(*Template("Managers"));
        Create(*Template("Proving ground"));
        Create(*Template("Skirmish"))->Get<Skirmish>()->Resize(static_cast<int>(state.range(0)));
        // The second argument is a switch: 0 leaves the base out, anything else adds it.
        if (state.range(1))
            CreateEmpty("Base")->Add<BusyBase>();
    });
    MeasureFrames(state, game);
    // Read after the timed loop, so that counting the living adds nothing to a frame.
    game.Do([&] { state.counters["alive at the end"] = static_cast<double>(livingActors->All().size()); });
}
BENCHMARK(Armies)
    ->ArgNames({"units", "base"})
    ->Args({300, 0})
    ->Args({600, 0})
    ->Args({300, 1})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(BattleFrames);

/// The same battle in four games at once.
void ArmiesInARoom(benchmark::State& state) {
    SharedBattle::Outcome outcome;
    for (auto _ : state)
        outcome = SharedBattle().Fight(300, 60);
    state.counters["copies apart, m"] = outcome.widestGap;
    state.counters["received, kB/s"] = outcome.bytesASecond / 1000;
    state.counters["deaths"] = outcome.deaths;
    state.counters["disputed"] = outcome.disputed;
}
BENCHMARK(ArmiesInARoom)->Name("Long/ArmiesInARoom")->Unit(benchmark::kSecond)->Iterations(1);

/// As many agents, bodies and skeletons, with no mind.
void ArmiesBare(benchmark::State& state) {
    EmptyGame stage;
    stage.game.Do([&] {
        AddWalkingGround();
        AddTravellers();
        AddCreatures();
        // Bodies and colliders go to the travellers only, since the creatures are separate objects
        // without an `Agent`. The bodies are kinematic, so forces and collisions do not push the
        // agents off their way.
        for (const Ref<Agent>& agent : FindAll<Agent>()) {
            agent->object.Add<RigidBody>()->SetKinematic(true);
            agent->object.Add<CapsuleCollider>();
        }
    });
    MeasureFrames(state, stage.game);
}
BENCHMARK(ArmiesBare)->Unit(benchmark::kMillisecond)->Iterations(BattleFrames / 3);

}  // namespace
