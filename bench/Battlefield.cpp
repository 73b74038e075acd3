/*
 * Builds the scenery and the crowds that the benchmarks share: walkable ground with rocks,
 * travellers, way questions, a landscape with rays over it, and animated creatures. Random numbers
 * come from generators with fixed seeds, so each run meets the same load, and changing the order
 * or number of draws changes everything drawn after it. The functions that add objects work on the
 * current game, so call them inside its `Do`. `AddCreatures` also writes the model and its moves
 * into the game's content folder before anything refers to them.
 */
#include "bench/Battlefield.h"

#include <filesystem>
#include <fstream>

#include "engine/Game.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/content/Content.h"
#include "engine/maths/Noise.h"
#include "engine/maths/Random.h"
#include "engine/models/TestModel.h"
#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "engine/paths/WalkArea.h"
#include "engine/paths/WalkSurface.h"
#include "engine/physics/MeshCollider.h"

namespace {

constexpr float MapSize = 200;
constexpr int RockCount = 200, RayCount = 1000;

Vector3 PlaceOnMap(Random& random) {
    // Keeps places five metres inside the border: x and z run from -95 to 95.
    constexpr float Edge = MapSize / 2 - 5;
    return {random.Float(-Edge, Edge), 0, random.Float(-Edge, Edge)};
}

}  // namespace

void AddWalkingGround() {
    const Ref<WalkSurface> ground = CreateEmpty("Ground")->Add<WalkSurface>();
    ground->shape = WalkShape::Heights;
    ground->size = {MapSize, 1, MapSize};
    ground->columns = 101;
    // Heights are stored row by row with x running fastest. Index 205 is 2 * 101 + 3, so x is 3
    // and z is 2.
    for (int i = 0; i < ground->columns * ground->columns; ++i) {
        const auto x = static_cast<float>(i % ground->columns), z = static_cast<float>(i / ground->columns);
        ground->heights.push_back(2 * std::sin(x * 0.2f) * std::cos(z * 0.15f));
    }
    Random random(1);
    for (int i = 0; i < RockCount; ++i) {
        const Vector3 place = PlaceOnMap(random);
        const Ref<WalkSurface> rock = CreateEmpty("Rock", {.position = place})->Add<WalkSurface>();
        rock->size = {random.Float(1, 6), 10, random.Float(1, 6)};
        rock->transform.SetRotation(Quaternion::Euler(0, random.Float(0, 90), 0));
        // The rocks are surfaces like the ground, but ones that block the way instead of carrying
        // it.
        rock->isWalkable = false;
    }
    CreateEmpty("Area")->Add<WalkArea>();
}

void ForTravellers(const std::function<void(Vector3 from, Vector3 to)>& add) {
    Random random(2);
    for (int i = 0; i < AgentCount; ++i) {
        // Even ones walk from x -95 to 95 and odd ones the other way, so two streams meet in the
        // middle.
        const float side = i % 2 == 0 ? 1 : -1;
        add({-95 * side, 0, random.Float(-60, 60)}, {95 * side, 0, random.Float(-60, 60)});
    }
}

void AddTravellers() {
    ForTravellers([](Vector3 from, Vector3 to) {
        const Ref<Agent> agent = CreateEmpty("Unit", {.position = from})->Add<Agent>();
        agent->speed = 8;
        agent->SetDestination(to);
    });
}

std::vector<WayQuestion> Questions() {
    std::vector<WayQuestion> questions;
    Random random(3);
    // Draws until enough pairs lie between 30 and 100 metres apart. Rejected pairs use up random
    // numbers too, so changing the limits changes the later questions as well.
    while (questions.size() < QueryCount) {
        const WayQuestion question{PlaceOnMap(random), PlaceOnMap(random)};
        if (const float length = Distance(question.from, question.to); length > 30 && length < 100)
            questions.push_back(question);
    }
    return questions;
}

// Depends on nothing but x and z, so `Looks` can ask for the height of the land without building
// it.
float HeightAt(int x, int z) {
    return Noise(static_cast<float>(x) * 0.05f, static_cast<float>(z) * 0.05f) * 20;
}

Land::Land() {
    // One more point than cells in each direction, as the cells need corners on both sides.
    for (int z = 0; z <= LandSide; ++z)
        for (int x = 0; x <= LandSide; ++x)
            positions.push_back({static_cast<float>(x), HeightAt(x, z), static_cast<float>(z)});
    for (int z = 0; z < LandSide; ++z)
        for (int x = 0; x < LandSide; ++x) {
            // `at` is the cell's corner with the least x and z, `next` the one a row further. If
            // the side were 4, cell x 1, z 2 would have corners 11 and 16, and triangles 11, 16,
            // 12 and 12, 16, 17. Both turn the same way round, so they face the same side.
            const auto at = static_cast<std::uint32_t>(z * (LandSide + 1) + x), next = at + LandSide + 1;
            corners.insert(corners.end(), {at, next, at + 1, at + 1, next, next + 1});
        }
}

void AddLand() {
    const Land land;
    CreateEmpty("Land")->Add<MeshCollider>()->SetMesh(
        std::make_shared<TriangleMesh>(land.positions, land.corners));
}

std::vector<Ray> Looks() {
    Random random(1);
    std::vector<Ray> rays;
    for (int i = 0; i < RayCount; ++i) {
        // Eyes stay 20 cells from the border, and look out from 1.7 above the ground.
        const int x = random.Int(20, LandSide - 20), z = random.Int(20, LandSide - 20);
        const Vector2 way = random.OnCircle();
        rays.push_back({{static_cast<float>(x), HeightAt(x, z) + 1.7f, static_cast<float>(z)},
                        Vector3{way.x, random.Float(-0.3f, 0.1f), way.y}.Normalized()});
    }
    return rays;
}

std::string Creature() {
    TestModel model;
    Random random(7);
    std::vector<float> times;
    // 25 keys, both ends included: from 0 to 1 second in steps of 1/24.
    for (int i = 0; i <= 24; i++)
        times.push_back(static_cast<float>(i) / 24);
    // Chains of five that meet at the root: bone 0 has no parent, bones 5, 10, 15 and so on hang
    // from bone 0, and any other from the one before it, as 7 from 6. Parents thus come before
    // their children.
    for (int bone = 0; bone < BoneCount; bone++)
        model.Bone("bone " + std::to_string(bone), bone % 5 ? bone - 1 : bone ? 0 : -1, {0, 0.3f, 0});
    for (int bone = 0; bone < BoneCount; bone++) {
        std::vector<float> turns, places;
        // Each key adds four numbers to the turns and three to the places, so both lists stay in
        // step with `times`.
        for (std::size_t i = 0; i < times.size(); i++) {
            const Quaternion turn = random.Rotation();
            turns.insert(turns.end(), {turn.x, turn.y, turn.z, turn.w});
            places.insert(places.end(), {0, 0.3f, random.Float(0, 0.1f)});
        }
        model.Move("walk", bone, "rotation", times, turns);
        model.Move("walk", bone, "translation", times, places);
    }
    return model.Bytes();
}

std::vector<Ref<Skeleton>> AddCreatures() {
    const std::string models = Game::Current()->content.PathOf("models");
    std::filesystem::create_directory(models);
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before a skeleton names the model.
    std::ofstream(models + "/creature.glb", std::ios::binary) << Creature();
    std::ofstream(models + "/creature.moves.json") << R"({
            "parameters": [{ "name": "Speed", "value": 1 }, { "name": "Attack", "kind": "Trigger" }],
            "layers": [{ "states": [{ "name": "Walk", "clip": "walk", "loops": true, "speedBy": "Speed" }, { "name": "Attack", "clip": "walk" }],
                         "transitions": [{ "from": "Walk", "to": "Attack", "when": ["Attack"] }, { "from": "Attack", "to": "Walk" }] }]
        })";
    std::vector<Ref<Skeleton>> skeletons;
    for (int i = 0; i < SkeletonCount; i++) {
        const Ref<SceneObject> unit = CreateEmpty("Unit");
        skeletons.push_back(unit->Add<Skeleton>());
        skeletons.back()->model = {"creature"};
        const Ref<Animator> animator = unit->Add<Animator>();
        animator->moves = {{"creature"}};
        // Starts each one at a different point of the walk, so that they do not all share one
        // pose: with four creatures the offsets would be 0, 0.25, 0.5 and 0.75.
        animator->Play("Walk", static_cast<float>(i) / SkeletonCount);
    }
    return skeletons;
}
