/*
 * Cuts a flat grid into tiles and checks that no triangle is lost or changed, that the sizes add
 * up, and that each tile stays compact.
 */
#include "engine/look/Tiles.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <numeric>

namespace {

TEST(Tiles, KeepAllTrianglesAndHoldNeighbours) {
    constexpr std::uint32_t Side = 80;
    std::vector<Vector3> positions;
    std::vector<std::uint32_t> corners;
    for (std::uint32_t i = 0; i < Side * Side; i++) {
        positions.push_back({float(i % Side), 0, float(i / Side)});
        if (i % Side + 1 < Side && i / Side + 1 < Side)
            corners.insert(corners.end(), {i, i + Side, i + 1, i + 1, i + Side, i + Side + 1});
    }
    // Corners keep their order within a triangle, so one that was turned over would count as
    // another.
    const auto sorted = [&] {
        std::vector<std::array<std::uint32_t, 3>> triangles;
        for (std::size_t i = 0; i < corners.size(); i += 3)
            triangles.push_back({corners[i], corners[i + 1], corners[i + 2]});
        std::ranges::sort(triangles);
        return triangles;
    };
    // Taken first, since the cut reorders `corners` itself.
    const auto before = sorted();
    const std::vector<std::uint32_t> tiles = CutIntoTiles(corners, positions);
    EXPECT_EQ(sorted(), before);
    EXPECT_EQ(std::accumulate(tiles.begin(), tiles.end(), 0u), corners.size());

    std::size_t first = 0;
    for (const std::uint32_t count : tiles) {
        Vector3 low = positions[corners[first]], high = low;
        for (std::size_t i = first; i < first + count; i++) {
            const Vector3 place = positions[corners[i]];
            low = {std::min(low.x, place.x), 0, std::min(low.z, place.z)};
            high = {std::max(high.x, place.x), 0, std::max(high.z, place.z)};
        }
        // A full tile has 1023 triangles, or about 23 by 23 squares, some 32 across. In the order
        // of the grid they would fill over six rows, each 79 wide, and fail.
        EXPECT_LT((high - low).Length(), Side / 2);
        first += count;
    }
}

}  // namespace
