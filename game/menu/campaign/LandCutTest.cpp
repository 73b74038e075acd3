/*
 * Tests the cut on small lands that are built inside a test game. The first test compares the top
 * and the sides of a slab with uneven land, with each other and with the land's winding. The
 * second saws a long river off and checks the areas that are left, since a missing or doubled
 * triangle would change their sums.
 */
#include "game/menu/campaign/LandCut.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/objects/Create.h"
#include "engine/physics/MeshCollider.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/testing/Story.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

TEST(LandCut, IsAWholeSlabOfTheLand) {
    TestGame game(AllClasses());
    game.Do([] {
        Image heights(5, 5);
        // The heights rise along both axes, up to 40 * 4 + 15 * 4 = 220, which still fits a byte.
        for (int y = 0; y < 5; ++y)
            for (int x = 0; x < 5; ++x)
                heights.At(x, y).r = std::uint8_t(40 * x + 15 * y);
        const Ref<SceneObject> object = CreateEmpty("Land");
        object->Add<BuiltMesh>();
        const Ref<TerrainGenerator> land = object->Add<TerrainGenerator>();
        // With cells of 3 m the land is 120 by 180 m, so its middle is at (60, 90).
        land->xSize = 40;
        land->zSize = 60;
        land->size = 3;
        land->amplitude = 10;
        land->SetNoiseMap(std::make_shared<LiveTexture>(heights));

        const LandCut cut(*land);
        const Vector3 base{0, -6, 0};
        const Mesh top = cut.Top(0), sides = cut.Sides(base, Vector3::Up);
        for (const Vector3 place : top.positions) {
            // Drawn in by a hundredth, because the rim lies on the outline itself, where rounding
            // could decide either way.
            ASSERT_TRUE(cut.Has({(place.x - 60) * 0.99f, (place.z - 90) * 0.99f}));
            const int column = int(place.x / land->size), row = int(place.z / land->size);
            const auto height = [&](int x, int z) {
                return land->GetVertices()[std::size_t((row + z) * (land->xSize + 1) + column + x)].y;
            };
            // A blended height can't leave the range of the four vertices around it.
            const auto [low, high] = std::minmax({height(0, 0), height(1, 0), height(0, 1), height(1, 1)});
            ASSERT_GE(place.y, low - 0.001f);
            ASSERT_LE(place.y, high + 0.001f);
        }
        // It has no gap at its rim, and stands on its base.
        const std::size_t around = top.positions.size() / 90;
        // The 90 above is the number of rings. The top's last ring has to meet the first ring of
        // the sides, and the last ring of the sides has to lie on the base.
        for (std::size_t sector = 0; sector < around; ++sector) {
            const Vector3 rim = top.positions[top.positions.size() - around + sector];
            ASSERT_LT(Distance(rim, sides.positions[sector]), 0.001f);
            ASSERT_NEAR(sides.positions[sides.positions.size() - around + sector].y, base.y, 0.001f);
        }
        // One sees it from above, as the land itself.
        const auto faces = [](const Mesh& mesh, std::size_t corner) {
            const auto at = [&](std::size_t next) { return mesh.positions[mesh.corners[corner + next]]; };
            return Cross(at(1) - at(0), at(2) - at(0)).y;
        };
        const float ofLand = faces(object->Get<BuiltMesh>()->Get(), 0);
        // Equal signs mean equal winding. The tolerance is for triangles without area, such as
        // those at the middle, where a whole ring is one point.
        for (std::size_t corner = 0; corner < top.corners.size(); corner += 3)
            ASSERT_GE(faces(top, corner) * ofLand, -0.001f);
    });
}

TEST(LandCut, SawsOffWhatSpansTheLandAndClosesItsSides) {
    TestGame game(AllClasses());
    game.Do([] {
        const Ref<SceneObject> object = CreateEmpty("Land");
        object->Add<BuiltMesh>();
        object->Add<MeshCollider>();
        TerrainGenerator& land = *object->Add<TerrainGenerator>();
        land.xSize = land.zSize = 40;
        land.size = 3;
        land.RefreshMesh();
        // The land is 120 m square, so half the slab is 60 - 20 = 40 m.
        const LandCut cut(land);

        // A river 4 m above the land, which flows 300 m past its middle to both sides.
        Mesh river;
        for (std::uint32_t reach = 0; reach < 60; ++reach) {
            // Sixty pieces of 10 m lead from -300 to 300, each with four corners of its own.
            const float from = -300 + float(reach) * 10, to = from + 10;
            river.positions.insert(river.positions.end(),
                                   {{from, 4, -5}, {from, 4, 5}, {to, 4, 5}, {to, 4, -5}});
            for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3})
                river.corners.push_back(reach * 4 + corner);
        }
        // Moves the river's middle to that of the land.
        const Mesh rest = cut.SawnOff(river, Matrix::Place({60, 0, 60}, {}, Vector3::One));
        float above = 0, aside = 0;
        for (std::size_t corner = 0; corner < rest.corners.size(); corner += 3) {
            const Vector3 first = rest.positions[rest.corners[corner]];
            // As long as the triangle's area, so its upward part adds up the water's surface and
            // its sideward part the walls.
            const Vector3 face = Cross(rest.positions[rest.corners[corner + 1]] - first,
                                       rest.positions[rest.corners[corner + 2]] - first) /
                                 2;
            above += face.y;
            aside += std::abs(face.x);
            // Half a metre of leeway, for points that lie on the edge.
            EXPECT_TRUE(cut.Has({first.x - 60, first.z - 60}, -0.5f));
            EXPECT_GE(face.x * (first.x - 60), 0) << "its sides look away from the land";
        }
        // About 80 m of river, 10 m wide: 800 square metres.
        EXPECT_NEAR(above, cut.Half().x * 2 * 10, 5);
        // Two ends, each 10 m wide and 4 m high: 80 square metres.
        EXPECT_NEAR(aside, 2 * 10 * 4, 1);
    });
}

}  // namespace
