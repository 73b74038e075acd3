#include "game/menu/campaign/LandCut.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/objects/Create.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/testing/Story.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

TEST(LandCut, IsAWholeSlabOfTheLand) {
    TestGame game(AllClasses());
    game.Do([] {
        Image heights(5, 5);
        for (int y = 0; y < 5; ++y)
            for (int x = 0; x < 5; ++x)
                heights.At(x, y).r = std::uint8_t(40 * x + 15 * y);
        const Ref<SceneObject> object = CreateEmpty("Land");
        object->Add<BuiltMesh>();
        const Ref<TerrainGenerator> land = object->Add<TerrainGenerator>();
        land->xSize = 40;
        land->zSize = 60;
        land->size = 3;
        land->amplitude = 10;
        land->SetNoiseMap(std::make_shared<LiveTexture>(heights));

        const LandCut cut(*land);
        const Vector3 base{0, -6, 0};
        const Mesh top = cut.Top(0), sides = cut.Sides(base, Vector3::Up);
        for (const Vector3 place : top.positions) {
            // The nearest of the land's own points is less than a cell away.
            const std::vector<Vector3>& points = land->GetVertices();
            const auto nearest = std::ranges::min_element(
                points, {}, [&](Vector3 point) { return (point - place).Flat().Length(); });
            ASSERT_LT((*nearest - place).Flat().Length(), land->size);
            ASSERT_TRUE(cut.Has({(place.x - 60) * 0.99f, (place.z - 90) * 0.99f}));
        }
        // It has no gap at its rim, and stands on its base.
        const std::size_t around = top.positions.size() / 90;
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
        for (std::size_t corner = 0; corner < top.corners.size(); corner += 3)
            ASSERT_GE(faces(top, corner) * ofLand, -0.001f);
    });
}

}  // namespace
