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
#include "game/units/TalvecAISystem.h"
#include "game/weapons/TestRange.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/fire/FlameThrowerController.h"

namespace {

constexpr int ArsenalFrames = 20 * 90, FramesBetweenBlasts = 9;
constexpr int CrowdSide = 10;
constexpr float CrowdGap = 3;

/// They outlast the run, so that there is always as much to hit.
void AddCrowd() {
    for (int i = 0; i < CrowdSide * CrowdSide; ++i) {
        const Vector3 place = Vector3{float(i % CrowdSide), 0, float(i / CrowdSide)} * CrowdGap;
        ZelvorActor& alien = *network->Create("BugModel2AI", place, {})->Get<ZelvorActor>();
        alien.CurrentHealth = alien.StartingHealth = 1000000;
    }
}

void AddFlame(Vector3 place) {
    const Ref<SceneObject> weapon = network->Create("Flamethrower", place, Quaternion::Euler(5, 20, 0));
    weapon->Get<RigidBody>()->SetKinematic(true);
    // Nobody holds its trigger.
    weapon->Get<FlameThrowerController>()->SetEnabled(false);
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
        AddFlame({4, 1.3f, -3});
        AddFlame({16, 1.3f, -3});
    });
    int frame = 0;
    for (auto _ : state) {
        if (isArmed && ++frame % FramesBetweenBlasts == 0)
            game.Do([] {
                const Vector3 place = Vector3{dice->Float(), 0, dice->Float()} * (CrowdSide * CrowdGap);
                network->Create("MK2_Grenade", place, {})->Get<VRGrenade>()->Explode();
            });
        game.Step(FrameTime);
    }
    game.Do([&] {
        double dealt = 0;
        for (const Ref<ZelvorActor>& actor : livingActors->All())
            dealt += actor->StartingHealth - actor->CurrentHealth;
        state.counters["damage dealt"] = dealt;
    });
}
BENCHMARK(Arsenal)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(ArsenalFrames);

// ---- What each gun that players buy does a second

struct GunOnSale {
    const char* id;
    /// One pull of the trigger, which takes so long.
    const char* pull;
    float seconds;
    /// What one aims at above something 25 m away, in metres.
    float lead = 0;
};

constexpr const char *OneShot = "tap MouseLeft 0.1 \n wait 0.1 \n", *Burst = "hold MouseLeft \n wait 1 \n",
                     *Draw = "hold MouseLeft \n wait 0.8 \n release MouseLeft \n wait 0.2 \n";
constexpr GunOnSale GunsOnSale[]{{"AK2", OneShot, 0.2f},
                                 {"AK5", Burst, 1},
                                 {"KL228", OneShot, 0.2f},
                                 {"AK6", Burst, 1},
                                 {"PlasmaBow", Draw, 1, 1.2f},
                                 {"EnergyBlade", OneShot, 0.2f},
                                 {"AK8", OneShot, 0.2f},
                                 {"Flamethrower", Burst, 1},
                                 {"AK4", Burst, 1}};

/// To one alien that stands still so far ahead.
double DamageOfGun(const GunOnSale& gun, float distance) {
    constexpr float Seconds = 12;
    constexpr int Plenty = 1000000;
    Range range(Story::Gear::Mouse, gun.id);
    const Ref<TalvecAISystem> alien = range.player.Ask([&] {
        const Transform& rig = ZelvorPlayerController::instance->transform;
        const Vector3 place = rig.Position() + rig.Forward() * distance;
        const float fall = gun.lead * distance * distance / (25 * 25);
        CreateEmpty("Mark", {.position = place + Vector3::Up * (0.4f + fall)});
        return network->Create("BugModel2AI", place, {})->Get<TalvecAISystem>();
    });
    range.player.game.Do([&] {
        alien->isPosessed = true;
        alien->CurrentHealth = alien->StartingHealth = Plenty;
    });
    std::string script = "wait 0.3 \n aim Mark \n";
    for (float time = 0; time < Seconds; time += gun.seconds)
        script += gun.pull;
    if (!range.Plays(script))
        return -1;
    return (Plenty - range.player.Ask([&] { return alien->CurrentHealth; })) / Seconds;
}

void GunWorth(benchmark::State& state, const GunOnSale& gun) {
    for (auto _ : state) {
        state.counters["near"] = DamageOfGun(gun, gun.id == std::string("EnergyBlade") ? 1.1f : 4);
        state.counters["at 25 m"] = DamageOfGun(gun, 25);
    }
}

const bool areGunsListed = [] {
    for (const GunOnSale& gun : GunsOnSale)
        benchmark::RegisterBenchmark((std::string("Long/Guns/") + gun.id).c_str(), GunWorth, gun)
            ->Iterations(1)
            ->Unit(benchmark::kSecond);
    return true;
}();

}  // namespace
