#pragma once

#include <gmock/gmock.h>

#include "engine/objects/Create.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "engine/testing/TestGame.h"

/// A game for the tests of this folder, and short ways to fill it.
class PhysicsWorld : public testing::Test {
protected:
    /// Something still.
    static Ref<SceneObject> Block(Vector3 place, Vector3 size = Vector3::One, std::string name = "Block") {
        const Ref<SceneObject> block = CreateEmpty(std::move(name), {.position = place});
        block->Add<BoxCollider>()->SetSize(size);
        return block;
    }
    /// Twenty metres of ground, with its top at height 0.
    static Ref<SceneObject> Ground() { return Block({0, -0.5f, 0}, {20, 1, 20}, "Ground"); }
    /// Something that falls.
    static Ref<RigidBody> Crate(Vector3 place, Vector3 size = Vector3::One, std::string name = "Crate") {
        return Block(place, size, std::move(name))->Add<RigidBody>();
    }
    static Ref<RigidBody> Ball(Vector3 place, float radius) {
        const Ref<SceneObject> ball = CreateEmpty("Ball", {.position = place});
        ball->Add<SphereCollider>()->SetRadius(radius);
        return ball->Add<RigidBody>();
    }
    /// A field of so many squares a side, each a metre wide, with its triangles facing up.
    static std::shared_ptr<const TriangleMesh> Field(int side, float height,
                                                     const TriangleMesh* before = nullptr) {
        std::vector<Vector3> positions;
        std::vector<Vector2> texturePlaces;
        std::vector<std::uint32_t> corners;
        for (int z = 0; z <= side; ++z)
            for (int x = 0; x <= side; ++x) {
                positions.push_back({float(x), height, float(z)});
                texturePlaces.push_back({float(x) / float(side), float(z) / float(side)});
            }
        for (int z = 0; z < side; ++z)
            for (int x = 0; x < side; ++x) {
                const auto at = std::uint32_t(z * (side + 1) + x), above = at + std::uint32_t(side) + 1;
                corners.insert(corners.end(), {at, above, at + 1, at + 1, above, above + 1});
            }
        return std::make_shared<TriangleMesh>(positions, corners, texturePlaces, before);
    }

    TestGame game;
};
