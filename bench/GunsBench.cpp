/*
 * Builds a scene with a hundred mounted guns, plays it until it is warm, and then times single
 * frames by ThreadSeconds. The three cases share this path and differ only in what the guns do, so
 * the cost of rays or of firing is the distance to Silent. The number of components before and
 * after tells whether the scene still grew while it was measured.
 */
#include <benchmark/benchmark.h>

#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/physics/Physics.h"
#include "engine/time/WorkShare.h"
#include "game/Classes.h"
#include "game/player/flat/FPSController.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRMagazine.h"

// What 100 guns of ten shots a second take of a frame, all before the player's eyes: while they are silent,
// while they only cast the rays of their shots, and while they fire.

namespace {

constexpr int GunCount = 100, GunsInARow = 10;
constexpr float GunFrame = 1 / 90.0f, SecondsBetweenShots = 0.1f;
/// By then every mark of a bullet has gone back to its pool once.
constexpr int FramesToWarmUp = 8 * 90, FramesMeasured = 10 * 90;

enum class Guns { Silent, OnlyRays, Firing };

std::vector<Ref<VRGunHandler>> AddGuns() {
    std::vector<Ref<VRGunHandler>> guns;
    for (int i = 0; i < GunCount; ++i) {
        // Ten rows of ten, with x from -9 to 9 and z from 3 to 30.
        const Vector3 place{float(i % GunsInARow) * 2 - 9, 2, float(i / GunsInARow) * 3 + 3};
        const Ref<SceneObject> post = CreateEmpty("Post", {.position = place});
        post->transform.SetRotation(Quaternion::Euler(4, 0, 0));
        WeaponNetManager& weapon =
            *network->Create("AK5_HandGun_weapon2", place, {})->Get<WeaponNetManager>();
        weapon.Mount(*post);
        weapon.myGun->aiWeapon = true;
        // Holds the seconds from shot to shot in spite of its name, so 0.1 means ten shots a
        // second.
        weapon.myGun->fireRate = SecondsBetweenShots;
        guns.push_back(weapon.myGun);
    }
    return guns;
}

void CastRaysOf(const std::vector<Ref<VRGunHandler>>& guns, int frame) {
    // 0.1 seconds at 90 frames a second are 9 frames.
    constexpr int FramesBetweenShots = int(SecondsBetweenShots / GunFrame);
    // Spreads the shots: frame 0 takes the guns 0, 9, 18 up to 99, frame 1 takes 1, 10 up to 91.
    // Each gun has its turn once in nine frames, and a frame casts 11 or 12 rays.
    for (int i = frame % FramesBetweenShots; i < GunCount; i += FramesBetweenShots) {
        const ShotRay ray = guns[i]->Aim();
        benchmark::DoNotOptimize(physics->Ray(ray.origin, ray.direction, ray.range, ray.layers));
    }
}

void HundredGuns(benchmark::State& state, Guns doing) {
    const TemporaryFolder data;
    Game game({.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()});
    std::vector<Ref<VRGunHandler>> guns;
    game.Do([&] {
        Create(*Template("Managers"));
        Create(*Template("Desert land")->FindChild("Dunes"));
        Create(*Template("Player rig"));
        guns = AddGuns();
    });
    game.Step(GunFrame);
    // Walking would cost more than all the guns.
    game.Do([] { FindFirst<FPSController>()->object.SetActive(false); });
    if (doing == Guns::Firing)
        game.Do([&] {
            for (const Ref<VRGunHandler>& gun : guns) {
                // The warm-up and the measured frames last 18 seconds, about 180 shots for each
                // gun.
                gun->magazine->infiniteAmmo = true;
                gun->AIAction();
            }
        });
    // Comes after the guns were set off, so that the first shots and what they create are not
    // measured.
    for (int frame = 0; frame < FramesToWarmUp; ++frame)
        game.Step(GunFrame);

    // Counts inactive components too, so that something merely switched off does not look removed.
    const auto countParts = [&] {
        double count = 0;
        game.Do([&] { count = double(FindAll<Component>(Inactive::Include).size()); });
        return count;
    };
    const double partsBefore = countParts();
    int frame = 0;
    for (auto _ : state) {
        // Read before the rays are cast, so that OnlyRays pays for them on top of the frame.
        const double start = ThreadSeconds();
        if (doing == Guns::OnlyRays)
            game.Do([&] { CastRaysOf(guns, frame++); });
        game.Step(GunFrame);
        state.SetIterationTime(ThreadSeconds() - start);
    }
    state.counters["parts"] = partsBefore;
    state.counters["new parts"] = countParts() - partsBefore;
}

void AsFiringFrames(benchmark::internal::Benchmark* bench) {
    // Without UseManualTime the library would ignore SetIterationTime. 900 iterations are ten
    // seconds of play.
    bench->Iterations(FramesMeasured)->UseManualTime()->Unit(benchmark::kMicrosecond);
}

BENCHMARK_CAPTURE(HundredGuns, Silent, Guns::Silent)->Apply(AsFiringFrames);
BENCHMARK_CAPTURE(HundredGuns, OnlyRays, Guns::OnlyRays)->Apply(AsFiringFrames);
BENCHMARK_CAPTURE(HundredGuns, Firing, Guns::Firing)->Apply(AsFiringFrames);

}  // namespace
