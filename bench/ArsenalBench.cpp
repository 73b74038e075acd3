/*
 * Measures what weapons cost and what they achieve. `Arsenal` times frames of a crowd, either left
 * alone or under flames and regular grenade blasts, and sums the health lost at the end to show
 * how much was hit. The second part registers one benchmark for each weapon of the catalogue and
 * reports its damage a second near by and at 25 metres; there the counters are the result, not the
 * time.
 */
#include <benchmark/benchmark.h>

#include "bench/Battlefield.h"
#include "engine/Game.h"
#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/physics/RigidBody.h"
#include "game/Classes.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/utilities/Dice.h"
#include "game/weapons/TestCatalogue.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/fire/FlameThrowerController.h"

namespace {

// 1800 frames are 20 seconds at 90 frames a second. A blast in every ninth frame makes ten a
// second, 200 in the whole run.
constexpr int ArsenalFrames = 20 * 90, FramesBetweenBlasts = 9;
constexpr int CrowdSide = 10;
constexpr float CrowdGap = 3;

/// They outlast the run, so that there is always as much to hit.
void AddCrowd() {
    for (int i = 0; i < CrowdSide * CrowdSide; ++i) {
        // Fills a square from the origin, row by row: alien 57 is in column 7 of row 5 and stands
        // at x 21, z 15. The last one stands at 27, 27.
        const Vector3 place = Vector3{float(i % CrowdSide), 0, float(i / CrowdSide)} * CrowdGap;
        ZelvorActor& alien = *network->Create("BugModel2AI", place, {})->Get<ZelvorActor>();
        // Both values are raised together, because the damage counted at the end is the difference
        // between them.
        alien.CurrentHealth = alien.StartingHealth = 1000000;
    }
}

void AddFlame(Vector3 place) {
    const Ref<SceneObject> weapon = network->Create("Flamethrower", place, Quaternion::Euler(5, 20, 0));
    weapon->Get<RigidBody>()->SetKinematic(true);
    // Nobody holds its trigger.
    weapon->Get<FlameThrowerController>()->SetEnabled(false);
    // Called directly, as the disabled controller is not there to light the flame itself.
    weapon->Get<FlameThrowerController>()->CreateFireFlame();
}

/// A hundred aliens; with 1, among two flames and ten grenades a second.
void Arsenal(benchmark::State& state) {
    const bool isArmed = state.range(0) == 1;
    const TemporaryFolder data;
    GameSettings settings;
    settings.classes = AllClasses();
    settings.contentFolder = CONTENT_FOLDER;
    settings.dataFolder = data.Path();
    Game game(settings);
    game.clock.physicsStep = 0.006f;
    game.Do([&] {
        Create(*Template("Managers"));
        Create(*Template("Proving ground"));
        AddCrowd();
        if (!isArmed)
            return;
        // Both flames start three metres in front of the crowd's first row, which stands at z 0.
        AddFlame({4, 1.3f, -3});
        AddFlame({16, 1.3f, -3});
    });
    int frame = 0;
    for (auto _ : state) {
        if (isArmed && ++frame % FramesBetweenBlasts == 0)
            game.Do([] {
                // The dice are scaled by 30, the side of the crowd's square, so that the blasts
                // follow its size when `CrowdSide` or `CrowdGap` changes.
                const Vector3 place = Vector3{dice->Float(), 0, dice->Float()} * (CrowdSide * CrowdGap);
                network->Create("MK2_Grenade", place, {})->Get<VRGrenade>()->Explode();
            });
        game.Step(FrameTime);
    }
    game.Do([&] {
        double dealt = 0;
        // Sums over the living actors only, so damage to somebody who has died would be missing.
        // The crowd's huge health is what keeps the sum whole.
        for (const Ref<ZelvorActor>& actor : livingActors->All())
            dealt += actor->StartingHealth - actor->CurrentHealth;
        state.counters["damage dealt"] = dealt;
    });
}
BENCHMARK(Arsenal)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(ArsenalFrames);

// ---- What each weapon does a second

void WeaponWorth(benchmark::State& state, const WeaponsConfiguration::WeaponData& weapon) {
    for (auto _ : state) {
        state.counters["near"] = MeasuredDamageASecond(weapon);
        state.counters["at 25 m"] = MeasuredDamageASecond(weapon, 25);
    }
}

// The weapons are known only at run time, so the `BENCHMARK` macro cannot list them. Initialising
// this constant runs the loop and registers them before the benchmarks start; its value has no
// other use.
const bool areGunsListed = [] {
    for (const WeaponsConfiguration::WeaponData& weapon : WeaponsOfWorth())
        benchmark::RegisterBenchmark(("Long/Guns/" + weapon.id).c_str(), WeaponWorth, weapon)
            ->Iterations(1)
            ->Unit(benchmark::kSecond);
    return true;
}();

}  // namespace
