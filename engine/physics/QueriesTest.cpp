/*
 * Asks `physics` about small scenes whose answers can be worked out by hand: rays, flying balls
 * and overlaps, with their layers, triggers, order and mesh details. Each test gets a fresh game
 * from the fixture, fills it inside `game.Do` and, but for the last, puts its questions in that
 * same call, so a change has to show in the next answer without a step in between. The last test
 * steps the game, since it measures time and lets a crate fall.
 */
#include <ctime>

#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/PhysicsWorld.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Keeps order and repeats, so `ElementsAre` also checks the sorting and that no collider is listed
// twice.
std::vector<std::string> Names(const std::vector<Ref<Collider>>& colliders) {
    std::vector<std::string> names;
    for (const Ref<Collider>& collider : colliders)
        names.push_back(collider->object.Name());
    return names;
}

class Queries : public PhysicsWorld {};

TEST_F(Queries, RaysMeetEveryShapeWhereItIs) {
    game.Do([&] {
        Block({0, 0, 10}, {2, 2, 2}, "Box")->transform.SetLocalScale({1, 1, 2});
        const Ref<SceneObject> ball = CreateEmpty("Ball", {.position = Vector3{10, 0, 10}});
        ball->Add<SphereCollider>()->SetRadius(2);
        const Ref<SceneObject> pillar = CreateEmpty("Pillar", {.position = Vector3{20, 0, 10}});
        const Ref<CapsuleCollider> capsule = pillar->Add<CapsuleCollider>();
        // With the centre lifted by 3, the height of 6 runs from y 0 to 6. The round top has its
        // middle at 5.5, one radius below the end.
        capsule->SetHeight(6);
        capsule->SetCentre({0, 3, 0});
        const Ref<SceneObject> field = CreateEmpty("Field", {.position = Vector3{30, -5, 8}});
        field->Add<MeshCollider>()->SetMesh(Field(4, 0));
        // The negative scale lays the field towards smaller z, from 8 down to 0, and its upper
        // side still has to count as the front.
        field->transform.SetLocalScale({1, 1, -2});

        // Directions needn't have length 1: the box is met along {0, 0, 5}, yet the distance is
        // 908. The second ray at the pillar passes 0.4 above the middle of the round top, so it
        // meets it sqrt(0.25 - 0.16) = 0.3 before the axis, at z 9.7, with the normal {0, 0.8,
        // -0.6}.
        const struct {
            const char* name;
            Vector3 from, direction, point, normal;
        } cases[] = {{"Box", {0.5f, 0.5f, -900}, {0, 0, 5}, {0.5f, 0.5f, 8}, {0, 0, -1}},
                     {"Pillar", {50, 1, 10}, {-1, 0, 0}, {20.5f, 1, 10}, {1, 0, 0}},
                     {"Ball", {10, 50, 10}, {0, -1, 0}, {10, 2, 10}, {0, 1, 0}},
                     {"Pillar", {20, 5.9f, 0}, {0, 0, 1}, {20, 5.9f, 9.7f}, {0, 0.8f, -0.6f}},
                     {"Field", {31.25f, 10, 7.5f}, {0, -1, 0}, {31.25f, -5, 7.5f}, {0, 1, 0}}};
        for (const auto& [name, from, direction, point, normal] : cases) {
            const std::optional<Hit> hit = physics->Ray(from, direction, 1e9f);
            ASSERT_TRUE(hit) << name;
            EXPECT_EQ(hit->object->Name(), name);
            EXPECT_LT(Distance(hit->point, point), 1e-3f) << name;
            EXPECT_LT(Distance(hit->normal, normal), 1e-3f) << name;
            EXPECT_NEAR(hit->distance, Distance(from, point), 1e-3f) << name;
        }
        EXPECT_FALSE(physics->Ray({0, 0, 0}, {0, 0, 1}, 7.9f));
        EXPECT_FALSE(physics->Ray({0, 0, 0}, {0, 0, 0}, 10));
        // From below, a mesh has no surface; from inside, nothing else has one.
        EXPECT_FALSE(physics->Ray({31.25f, -10, 7.5f}, {0, 1, 0}, 100));
        EXPECT_FALSE(physics->Ray({0, 0, 10}, {0, 0, 1}, 100));
        EXPECT_FALSE(physics->Ray({10, 0, 10}, {0, 0, 1}, 100));
        EXPECT_FALSE(physics->Ray({20, 3, 10}, {0, 0, 1}, 100));
    });
}

TEST_F(Queries, ParallelRaysMeetWhatEachWouldAlone) {
    game.Do([&] {
        Block({0, 2, 0}, {3, 1, 2}, "Box")->transform.SetRotation(Quaternion::Euler(10, 30, 0));
        CreateEmpty("Ball", {.position = Vector3{3, 1, 2}})->Add<SphereCollider>()->SetRadius(1);
        CreateEmpty("Pillar", {.position = Vector3{-3, 1, -1}})->Add<CapsuleCollider>()->SetHeight(4);
        // This trigger hangs just below the starts at height 9, so rays that failed to skip it
        // would stop there.
        CreateEmpty("Gate", {.position = Vector3{0, 8, 0}})->Add<SphereCollider>()->SetTrigger(true);
        const Ref<SceneObject> field = CreateEmpty("Field", {.position = Vector3{-4, -1, -4}});
        field->transform.SetRotation(Quaternion::Euler(0, 0, 5));
        field->transform.SetLocalScale({0.7f, 1, 1.2f});
        field->Add<MeshCollider>()->SetMesh(Field(10, 0));
        const Ref<SceneObject> hull = CreateEmpty("Hull", {.position = Vector3{2, 3, -4}});
        hull->Add<MeshCollider>()->SetMesh(Field(2, 0));
        hull->Get<MeshCollider>()->SetConvex(true);

        // 529 starts, half a metre apart. Some lie beyond everything below, so misses are compared
        // as well as hits.
        std::vector<Vector3> starts;
        for (int row = 0; row < 23; ++row)
            for (int column = 0; column < 23; ++column)
                starts.push_back({float(column) * 0.5f - 5.6f, 9, float(row) * 0.5f - 5.4f});
        for (const Vector3 direction : {Vector3{0, -1, 0}, {0.4f, -1, 0.3f}, {0, 1, 0}}) {
            const auto together = physics->Rays(starts, direction, 11, LayersForRays, Triggers::Skip);
            int count = 0;
            for (std::size_t i = 0; i < starts.size(); ++i) {
                const std::optional<Hit> alone =
                    physics->Ray(starts[i], direction, 11, LayersForRays, Triggers::Skip);
                ASSERT_EQ(together[i].has_value(), alone.has_value()) << i;
                if (!alone)
                    continue;
                ++count;
                EXPECT_LT(Distance(together[i]->point, alone->point), 1e-3f) << i;
                EXPECT_LT(Distance(together[i]->normal, alone->normal), 1e-3f) << i;
            }
            // Keeps the comparison from passing on misses alone: both downward directions need
            // more than 100 hits, and the upward one mustn't have so many.
            EXPECT_EQ(count > 100, direction.y < 0);
        }
        EXPECT_TRUE(physics->Rays({}, {0, -1, 0}, 10).empty());
    });
}

TEST_F(Queries, AMeshTellsTriangleAndTextureAlsoRightAfterItChanged) {
    game.Do([&] {
        const Ref<SceneObject> object = CreateEmpty("Field", {.position = Vector3{1, 0, 0}});
        const Ref<MeshCollider> collider = object->Add<MeshCollider>();
        EXPECT_FALSE(physics->Ray({2.75f, 10, 3.75f}, {0, -1, 0}, 100));
        for (const float height : {0.0f, 3.0f, -2.0f}) {
            collider->SetMesh(Field(10, height, collider->Mesh().get()));
            const std::optional<Hit> hit = physics->Ray({2.75f, 10, 3.75f}, {0, -1, 0}, 100);
            ASSERT_TRUE(hit);
            EXPECT_NEAR(hit->point.y, height, 1e-3f);
            // The field starts at x 1, so the ray comes down at 1.75, 3.75 on it. That is square 3
            // * 10 + 1 = 31, with two triangles to a square, and as 0.75 + 0.75 is more than 1, it
            // is the second one: 63.
            EXPECT_EQ(hit->triangle, (3 * 10 + 1) * 2 + 1);
            EXPECT_NEAR(hit->texturePlace.x, 0.175f, 1e-4f);
            EXPECT_NEAR(hit->texturePlace.y, 0.375f, 1e-4f);
        }
        // The mesh is now at height -2. This ball reaches down to -2.1 and touches it; the next
        // one ends at -1.9.
        EXPECT_THAT(Names(physics->InSphere({5, -1.6f, 5}, 0.5f)), ElementsAre("Field"));
        EXPECT_THAT(physics->InSphere({5, -1.4f, 5}, 0.5f), IsEmpty());
        collider->SetConvex(true);
        EXPECT_EQ(physics->Ray({2.75f, 10, 3.75f}, {0, -1, 0}, 100)->triangle, -1);
        EXPECT_THROW(TriangleMesh({{0, 0, 0}}, {0, 0, 1}), std::invalid_argument);
    });
}

TEST_F(Queries, LayersAndTriggersDecideWhoIsSeen) {
    game.Write("layers.json", R"({"UI": 5, "Ground": 12})");
    game.Do([&] {
        EXPECT_EQ(LayersNamed({}), AllLayers);
        EXPECT_EQ(LayersNamed({}, true), AllLayers);
        EXPECT_EQ(LayersNamed({"Ground", "UI"}), 0x1020u);
        EXPECT_EQ(LayersNamed({"Ground", "UI"}, true), ~0x1020u);
        // A name that isn't in the file gives bit 31 alone, not all layers as an empty list does.
        EXPECT_EQ(LayersNamed({"Nowhere"}), 0x80000000u);

        const Ref<SceneObject> glass = Block({0, 0, 2}, Vector3::One, "Glass"),
                               gate = Block({0, 0, 4}, Vector3::One, "Gate");
        Block({0, 0, 6}, Vector3::One, "Wall");
        glass->layer = 2;
        gate->layer = 12;
        gate->Get<Collider>()->SetTrigger(true);
        const auto first = [](LayerMask layers, Triggers triggers) {
            const std::optional<Hit> hit = physics->Ray({}, {0, 0, 1}, 10, layers, triggers);
            return hit ? hit->object->Name() : "";
        };
        // By default the ray passes the glass, as `LayersForRays` leaves out layer 2, and stops at
        // the gate, as triggers count.
        EXPECT_EQ(physics->Ray({}, {0, 0, 1}, 10)->object->Name(), "Gate");
        EXPECT_EQ(first(AllLayers, Triggers::Include), "Glass");
        EXPECT_EQ(first(LayersForRays, Triggers::Skip), "Wall");
        EXPECT_EQ(first(LayerBit(12), Triggers::Skip), "");
        std::vector<std::string> met;
        for (const Hit& hit : physics->RayAll({}, {0, 0, 1}, 10, AllLayers))
            met.push_back(hit.object->Name());
        EXPECT_THAT(met, ElementsAre("Glass", "Gate", "Wall"));
        EXPECT_THAT(Names(physics->InBox({0, 0, 4}, {0.1f, 0.1f, 5}, {}, AllLayers, Triggers::Skip)),
                    ElementsAre("Glass", "Wall"));
    });
}

TEST_F(Queries, OverlapsFindWhatTouchesInAnOrderThatAllShare) {
    game.Do([&] {
        Block({2, 0, 0}, Vector3::One, "Old");
        const Ref<SceneObject> second = Block({0, 0, 2}, Vector3::One, "Second"),
                               first = Block({0, 0, -2}, Vector3::One, "First");
        // The lower number comes first although that block was made later. Objects without a
        // number follow by age, and a part goes with its parent.
        second->sharedNumber = 7;
        first->sharedNumber = 3;
        const Ref<SceneObject> part = CreateEmpty("Part", {.parent = first, .position = Vector3{-2, 0, 0}});
        part->Add<SphereCollider>();
        Block({0, 5, 0}, Vector3::One, "Young");
        EXPECT_THAT(Names(physics->InSphere({}, 10)), ElementsAre("First", "Part", "Second", "Old", "Young"));
        // The near sides of four of them are 2 - 0.5 = 1.5 from the middle: 1.51 just reaches
        // them, 1.45 doesn't. Young begins at 4.5.
        EXPECT_THAT(Names(physics->InSphere({}, 1.51f)), ElementsAre("First", "Part", "Second", "Old"));
        EXPECT_THAT(physics->InSphere({}, 1.45f), IsEmpty());
        // Half sizes of a thin board. Turned by 45 degrees it reaches about 1.06 along x and z
        // from {1, 0, 1}, into both blocks; turned the other way it passes between them.
        const Vector3 plank{1.5f, 1, 0.1f};
        EXPECT_THAT(Names(physics->InBox({1, 0, 1}, plank, Quaternion::Euler(0, 45, 0))),
                    ElementsAre("Second", "Old"));
        EXPECT_THAT(physics->InBox({1, 0, 1}, plank, Quaternion::Euler(0, -45, 0)), IsEmpty());
        EXPECT_THAT(Names(physics->InCapsule({0, 0, 0}, {0, 4.2f, 0}, 0.4f)), ElementsAre("Young"));
    });
}

TEST_F(Queries, ABallOnItsWayMeetsWhatARayWouldMiss) {
    game.Do([&] {
        Block({1, 0, 10}, Vector3::One, "Post");
        Block({0, 0, 0}, Vector3::One, "Start");
        EXPECT_EQ(physics->Ray({}, {0, 0, 1}, 20), std::nullopt);
        const std::optional<Hit> hit = physics->SphereCast({}, 0.6f, {0, 0, 1}, 20);
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit->object->Name(), "Post");
        EXPECT_NEAR(hit->point.x, 0.5f, 1e-2f);
        // The post's edge is 0.5 to the side and the radius is 0.6, so the ball's middle stops
        // sqrt(0.36 - 0.25) before z 9.5, at about 9.17.
        EXPECT_NEAR(hit->distance, 9.5f - std::sqrt(0.11f), 1e-2f);
        EXPECT_FALSE(physics->SphereCast({}, 0.4f, {0, 0, 1}, 20));

        CreateEmpty("Field", {.position = Vector3{20, 0, 0}})->Add<MeshCollider>()->SetMesh(Field(10, 0));
        const std::optional<Hit> landed = physics->SphereCast({22.25f, 5, 3.25f}, 0.2f, {0, -1, 0}, 20);
        ASSERT_TRUE(landed);
        // The ball lands at 2.25, 3.25 on the field: square 32, and as 0.25 + 0.25 is less than 1,
        // its first triangle, 64.
        EXPECT_EQ(landed->triangle, (3 * 10 + 2) * 2);
        EXPECT_NEAR(landed->texturePlace.x, 0.225f, 1e-3f);
        EXPECT_NEAR(landed->distance, 4.8f, 1e-2f);
    });
}

TEST_F(Queries, CollidersFollowEveryChangeBeforeTheNextQuestion) {
    game.Do([&] {
        const Ref<SceneObject> base = CreateEmpty("Base"), wall = Block({0, 0, 5}, Vector3::One, "Wall");
        wall->SetParent(base);
        const auto distance = [] {
            const std::optional<Hit> hit = physics->Ray({}, {0, 0, 1}, 100);
            return hit ? hit->distance : -1;
        };
        EXPECT_NEAR(distance(), 4.5f, 1e-3f);
        base->transform.SetPosition({0, 0, 10});
        EXPECT_NEAR(distance(), 14.5f, 1e-3f);
        base->transform.SetLocalScale({1, 1, 2});
        // The parent's scale doubles both place and size: the wall's middle is at 10 + 2 * 5 = 20
        // and its front 1 before that.
        EXPECT_NEAR(distance(), 19, 1e-3f);
        wall->Get<BoxCollider>()->SetSize({1, 1, 4});
        EXPECT_NEAR(distance(), 16, 1e-3f);
        wall->Get<BoxCollider>()->SetCentre({0, 0, 1});
        // The centre is scaled too, so 1 moves the middle to 22. Half the depth is 2 * 2 = 4,
        // which puts the front at 18 and the back at 26.
        EXPECT_NEAR(distance(), 18, 1e-3f);
        EXPECT_NEAR(wall->Get<BoxCollider>()->WorldBounds().high.z, 26, 1e-3f);
        wall->Get<BoxCollider>()->SetEnabled(false);
        EXPECT_EQ(distance(), -1);
        wall->Get<BoxCollider>()->SetEnabled(true);
        EXPECT_NEAR(distance(), 18, 1e-3f);
        base->SetActive(false);
        EXPECT_EQ(distance(), -1);
        base->SetActive(true);
        const Ref<SceneObject> copy = Create(*base);
        base->Destroy();
        EXPECT_NEAR(distance(), 18, 1e-3f);
        copy->Add<RigidBody>();
        // With a body on the copy, the hit names the body's object, while the collider is still
        // the wall's. Once the body is gone, the wall is named again.
        EXPECT_EQ(physics->Ray({}, {0, 0, 1}, 100)->object, copy);
        EXPECT_EQ(physics->Ray({}, {0, 0, 1}, 100)->collider->object.Name(), "Wall");
        copy->Get<RigidBody>()->Destroy();
        EXPECT_EQ(physics->Ray({}, {0, 0, 1}, 100)->object->Name(), "Wall");
    });
}

// Adds 8,000 blocks twice, first 10 apart and then almost in one place, and compares the processor
// time. Handling every pair of the second set would mean about 32 million pairs.
TEST_F(Queries, ThousandsOfStillThingsInOneAnotherCostNoMoreThanApart) {
    const auto secondsToAdd = [&](float apart) {
        const std::clock_t start = std::clock();
        game.Do([&] {
            for (int i = 0; i < 8'000; ++i)
                Block({static_cast<float>(i % 90) * apart, 0, static_cast<float>(i / 90) * apart}, {2, 2, 2});
        });
        game.Step(0.02f);
        return double(std::clock() - start) / CLOCKS_PER_SEC;
    };
    const double far = secondsToAdd(10);
    const double near = secondsToAdd(0.001f);
    // The fixed 0.05 seconds keep small differences from failing the test when `far` is tiny.
    EXPECT_LT(near, 4 * far + 0.05);
    // What moves still meets them.
    Ref<RigidBody> crate;
    // Column 88 of the first set stands at x 880 with its top at 1, so a crate of side 1 comes to
    // rest with its middle at 1.5.
    game.Do([&] { crate = Crate({880, 3, 0}); });
    game.Run(1);
    game.Do([&] { EXPECT_NEAR(crate->transform.Position().y, 1.5f, 0.05f); });
}

}  // namespace
