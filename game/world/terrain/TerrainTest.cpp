/*
 * Builds two terrain halves in a test game and measures them with rays from above. It checks the
 * shared edge, the holes, the normals, files that can't be loaded, and replicas that form a ring.
 */
#include "engine/data/DataFolder.h"
#include "engine/objects/Create.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/testing/Story.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

Ref<TerrainGenerator> AddHalf(Vector3 position) {
    // The half turn makes the grid run towards lower x and z: from x 45 and z 90 the left half
    // covers x 45 to -45 and z 90 to 0.
    const Ref<SceneObject> object =
        CreateEmpty("Half", {.position = position, .rotation = Quaternion::Euler(0, 180, 0)});
    object->Add<BuiltMesh>();
    object->Add<MeshCollider>();
    const Ref<TerrainGenerator> half = object->Add<TerrainGenerator>();
    half->xSize = half->zSize = 30;
    half->size = 3;
    half->amplitude = 10;
    return half;
}

std::optional<float> HeightAt(float x, float z) {
    const std::optional<Hit> hit = physics->Ray({x, 100, z}, -Vector3::Up, 200);
    return hit ? std::optional(hit->point.y) : std::nullopt;
}

TEST(Terrain, HalvesShareAnEdgeAndLeaveOutTheirHoles) {
    TestGame game(AllClasses());
    game.Do([] {
        Image slope(7, 7);
        // With size 3 and amplitude 10, red 51 stands 6 m high and the last row's 255 stands 30 m
        // high.
        for (int y = 0; y < 7; ++y)
            for (int x = 0; x < 7; ++x)
                slope.At(x, y).r = y == 6 ? 255 : 51;
        Game::Current()->files.Write("map/left.png", slope.ToPng());
        Game::Current()->files.Write("map/huge.png", Image(2049, 1).ToPng());

        const Ref<TerrainGenerator> left = AddHalf({45, 0, 90}), right = AddHalf({45, 0, 0});
        right->masterTerrain = left;
        // The first is the cell at row 10, column 2. The second is the last point of row 3 and
        // starts no cell, and the others lie outside the grid, so 899 of 900 cells remain.
        right->holesIndex = {31 * 10 + 2, 31 * 3 + 30, -5, 1 << 30};
        left->LoadHeightMap("map", "left.png");
        // Has to follow the loading of the left half, whose last row it copies. The right half has
        // no picture yet, so it falls from 30 m to 0 within its first cell.
        right->RefreshMesh();
        EXPECT_NEAR(*HeightAt(44, 89), 6, 1e-3f);
        EXPECT_NEAR(*HeightAt(-44, 1), 30, 1e-3f);
        EXPECT_NEAR(*HeightAt(0, -1.5f), 15, 1e-3f) << "halfway down from the seam";
        EXPECT_FALSE(HeightAt(45 - 7.5f, -31.5f));
        EXPECT_EQ(right->object.Get<BuiltMesh>()->Get().corners.size(), 899u * 6);
        const std::vector<Vector3>& normals = right->object.Get<BuiltMesh>()->Get().normals;
        EXPECT_GT(normals[31 * 10 + 2].y, 0.99f);
        EXPECT_LT(normals[31 * 0 + 15].y, 0.5f) << "on the slope below the seam";

        for (const char* file : {"missing.png", "../map/left.png", ""})
            right->LoadHeightMap("map", file);
        EXPECT_ANY_THROW(right->LoadHeightMap("map", "huge.png"));
        // Still flat: had one of the files above been taken, such as left.png by its roundabout
        // path, this place would be 6 m high.
        EXPECT_NEAR(*HeightAt(0, -50), 0, 1e-3f);

        // The two now form a ring, so this call must both come to an end and reach the right half.
        left->replica = right;
        right->replica = left;
        left->SetNoiseMap(left->noiseTex);
        EXPECT_NEAR(*HeightAt(0, -50), 6, 1e-3f);
    });
}

}  // namespace
