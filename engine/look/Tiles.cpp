/*
 * Sorts a mesh's triangles into compact pieces by halving them again and again on the ground
 * plane. `CutIntoTiles` copies the corners into triangles with their middles, `Cutter` reorders
 * these in place, and the result is written back over the input. Sizes are noted in the order in
 * which the pieces lie, so a running sum of them gives where each begins.
 */
#include "engine/look/Tiles.h"

#include <algorithm>
#include <array>

namespace {

/// The driver takes so many triangles at a time.
constexpr std::size_t Together = 341;
constexpr std::size_t GroupsInTile = 3;

struct Triangle {
    std::array<std::uint32_t, 3> corners;
    Vector3 middle;
};

class Cutter {
public:
    // Once a part is small enough to be a tile, its size is noted and `isInTile` keeps the deeper
    // cuts from noting it again. No triangles give one piece of size 0.
    void Cut(std::span<Triangle> triangles, bool isInTile) {
        const std::size_t groups = (triangles.size() + Together - 1) / Together;
        if (!isInTile && groups <= GroupsInTile) {
            sizes.push_back(std::uint32_t(triangles.size() * 3));
            isInTile = true;
        }
        if (groups <= 1) {
            // Near numbers are near in memory, too.
            std::ranges::sort(triangles, {}, &Triangle::corners);
            return;
        }
        Vector3 low = triangles.front().middle, high = low;
        for (const Triangle& triangle : triangles) {
            low = {std::min(low.x, triangle.middle.x), 0, std::min(low.z, triangle.middle.z)};
            high = {std::max(high.x, triangle.middle.x), 0, std::max(high.z, triangle.middle.z)};
        }
        const bool isAcross = high.x - low.x > high.z - low.z;
        // Cuts at whole groups, so that the last group alone may be short: 1000 triangles are 3
        // groups, cut into 341 and 659, then 341 and 318.
        const std::size_t half = groups / 2 * Together;
        std::ranges::nth_element(
            triangles, triangles.begin() + std::ptrdiff_t(half), {},
            [&](const Triangle& triangle) { return isAcross ? triangle.middle.x : triangle.middle.z; });
        Cut(triangles.first(half), isInTile);
        Cut(triangles.subspan(half), isInTile);
    }

    std::vector<std::uint32_t> sizes;
};

}  // namespace

std::vector<std::uint32_t> CutIntoTiles(std::span<std::uint32_t> corners,
                                        std::span<const Vector3> positions) {
    std::vector<Triangle> triangles(corners.size() / 3);
    for (std::size_t i = 0; i < triangles.size(); i++) {
        const std::uint32_t a = corners[i * 3], b = corners[i * 3 + 1], c = corners[i * 3 + 2];
        triangles[i] = {{a, b, c}, (positions[a] + positions[b] + positions[c]) / 3};
    }
    Cutter cutter;
    cutter.Cut(triangles, false);
    for (std::size_t i = 0; i < triangles.size(); i++)
        std::ranges::copy(triangles[i].corners, corners.begin() + std::ptrdiff_t(i * 3));
    return cutter.sizes;
}
