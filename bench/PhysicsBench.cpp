/*
 * Measures two loads, rays cast at the land and a field of units and crates, each through the
 * engine's physics and then in a Bullet world built by hand. Both sides take the same rays, places
 * and counts, so that their times can be set side by side. Bullet keeps pointers to shapes and
 * bodies that it doesn't own, so the order of declaration and removal matters in the plain
 * versions.
 */
#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>

#include "bench/Battlefield.h"
#include "bench/EmptyGame.h"
#include "engine/maths/Random.h"
#include "engine/objects/Create.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"

// What physics costs in a frame, next to bare Bullet doing the same.

namespace {

constexpr int UnitCount = 300;
constexpr int CrateCount = 200;
constexpr int FrameCount = 900;

struct Field : EmptyGame {
    Field() { game.Do(AddLand); }
};

/// Bullet's own world, with the same land.
struct BareWorld {
    // Later members point into earlier ones, down to the land's own arrays, so they have to be
    // built in this order and destroyed in reverse.
    Land land;
    btTriangleIndexVertexArray triangles{static_cast<int>(land.corners.size() / 3),
                                         reinterpret_cast<int*>(land.corners.data()),
                                         3 * sizeof(int),
                                         static_cast<int>(land.positions.size()),
                                         &land.positions.front().x,
                                         sizeof(Vector3)};
    btBvhTriangleMeshShape shape{&triangles, true};
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    btRigidBody ground{0, nullptr, &shape};

    BareWorld() {
        // With a crate's own 0.775 this makes 0.775 * 0.775, about 0.6.
        ground.setFriction(0.775f);
        world.addRigidBody(&ground);
    }
    // The ground is destroyed before the world, which would otherwise still hold a pointer to it.
    ~BareWorld() { world.removeRigidBody(&ground); }
};

void Rays(benchmark::State& state) {
    Field stage;
    const std::vector<Ray> rays = Looks();
    int hits = 0;
    stage.game.Do([&] {
        for (auto _ : state) {
            hits = 0;
            for (const Ray& ray : rays)
                hits += physics->Ray(ray.from, ray.direction, RayLength).has_value();
        }
    });
    state.counters["hits"] = hits;
}
BENCHMARK(Rays)->Unit(benchmark::kMicrosecond);

void RaysPlain(benchmark::State& state) {
    BareWorld bare;
    const std::vector<Ray> rays = Looks();
    int hits = 0;
    for (auto _ : state) {
        hits = 0;
        for (const Ray& ray : rays) {
            const Vector3 end = ray.from + ray.direction * RayLength;
            const btVector3 from(ray.from.x, ray.from.y, ray.from.z), to(end.x, end.y, end.z);
            btCollisionWorld::ClosestRayResultCallback result(from, to);
            bare.world.rayTest(from, to, result);
            hits += result.hasHit();
        }
    }
    state.counters["hits"] = hits;
}
BENCHMARK(RaysPlain)->Unit(benchmark::kMicrosecond);

// Twenty to a row, 3 apart: unit 45 has its middle place at x = 100 + 5 * 3 = 115 and z = 100 + 2
// * 3 = 106. The sine moves it along x by at most 1 either way, while the height stays that of the
// middle place.
Vector3 UnitPlace(int unit, int frame) {
    const int x = 100 + unit % 20 * 3, z = 100 + unit / 20 * 3;
    return {static_cast<float>(x) + std::sin(static_cast<float>(frame) * 0.01f), HeightAt(x, z) + 1,
            static_cast<float>(z)};
}

// Ten to a row: the last crate, 199, begins at x = 57 and z = 87, clear of the units, whose rows
// start at 100. It hangs 3 above the ground so that it falls.
Vector3 CratePlace(int crate) {
    const int x = 30 + crate % 10 * 3, z = 30 + crate / 10 * 3;
    return {static_cast<float>(x), HeightAt(x, z) + 3, static_cast<float>(z)};
}

/// Units that walk, each a kinematic body, and crates that fall, tumble downhill and come to rest.
void Battle(benchmark::State& state) {
    Field stage;
    std::vector<Ref<SceneObject>> units;
    stage.game.Do([&] {
        for (int i = 0; i < UnitCount; ++i) {
            units.push_back(CreateEmpty("Unit"));
            units.back()->Add<CapsuleCollider>();
            units.back()->Add<RigidBody>()->SetKinematic(true);
        }
        for (int i = 0; i < CrateCount; ++i) {
            const Ref<SceneObject> crate = CreateEmpty("Crate", {.position = CratePlace(i)});
            crate->Add<BoxCollider>();
            crate->Add<RigidBody>();
        }
    });
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        stage.game.Do([&] {
            for (int i = 0; i < UnitCount; ++i)
                units[static_cast<std::size_t>(i)]->transform.SetPosition(UnitPlace(i, frame));
        });
        stage.game.Step(FrameTime);
    }
}
// The frames differ as the crates fall and settle, so averages can be compared only over the same
// number of them.
BENCHMARK(Battle)->Unit(benchmark::kMicrosecond)->Iterations(FrameCount);

void BattlePlain(benchmark::State& state) {
    BareWorld bare;
    // The height is that of the middle part alone: with both caps the capsule is 1 + 2 * 0.5 = 2
    // high.
    btCapsuleShape capsule(0.5f, 1);
    btBoxShape box({0.5f, 0.5f, 0.5f});
    btVector3 inertia;
    box.calculateLocalInertia(1, inertia);
    std::vector<std::unique_ptr<btRigidBody>> units, crates;
    const auto put = [](btRigidBody& body, Vector3 place) {
        body.setWorldTransform(btTransform(btQuaternion::getIdentity(), {place.x, place.y, place.z}));
    };
    for (int i = 0; i < UnitCount; ++i) {
        units.push_back(std::make_unique<btRigidBody>(0, nullptr, &capsule));
        units.back()->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
        // Bullet asks this of kinematic bodies, which are moved from outside and must not fall
        // asleep.
        units.back()->setActivationState(DISABLE_DEACTIVATION);
        bare.world.addRigidBody(units.back().get());
    }
    for (int i = 0; i < CrateCount; ++i) {
        crates.push_back(std::make_unique<btRigidBody>(1, nullptr, &box, inertia));
        put(*crates.back(), CratePlace(i));
        // As ours are: of two surfaces that touch, Bullet multiplies the friction.
        crates.back()->setFriction(0.775f);
        crates.back()->setSleepingThresholds(0.06f, 0.12f);
        bare.world.addRigidBody(crates.back().get());
    }
    int frame = 0;
    float rest = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; i < UnitCount; ++i)
            put(*units[static_cast<std::size_t>(i)], UnitPlace(i, frame));
        // A step is 0.02 s whatever the frame takes, and the remainder is carried over: with 0.031
        // one step runs and 0.011 stays. The 0 turns off Bullet's own division into substeps,
        // which would keep a second remainder.
        for (rest += FrameTime; rest >= 0.02f; rest -= 0.02f)
            bare.world.stepSimulation(0.02f, 0);
    }
    // The bodies are destroyed before the world, so it has to let go of them first.
    for (const auto& body : units)
        bare.world.removeRigidBody(body.get());
    for (const auto& body : crates)
        bare.world.removeRigidBody(body.get());
}
BENCHMARK(BattlePlain)->Unit(benchmark::kMicrosecond)->Iterations(FrameCount);

}  // namespace
