#pragma once

#include <compare>
#include <cstdint>
#include <vector>

#include "engine/maths/Vector.h"

/// A square of the ground; all meshes of one kind share one grid of them, which starts at the origin.
struct TilePlace {
    int x = 0, z = 0;

    auto operator<=>(const TilePlace&) const = default;
};

/// The part of a mesh that lies on one tile: flat polygons, and the triangles that give them their exact
/// heights.
struct TileShape {
    /// Corners of a polygon at most; unused ones are `NoPoint`.
    static constexpr int MostCorners = 6;
    static constexpr std::uint16_t NoPoint = 0xffff;

    struct Detail {
        /// Its own corners come first among the points, whether the mesh has them already or not.
        std::uint32_t firstPoint, pointCount;
        std::uint32_t firstTriangle, triangleCount;
    };

    Vector3 low, high;
    std::vector<std::uint16_t> points;    // three numbers each, in cells from `low`
    std::vector<std::uint16_t> polygons;  // each has its corners, then what lies behind its edges
    std::vector<Detail> details;          // one a polygon
    std::vector<Vector3> detailPoints;
    std::vector<std::uint8_t> detailTriangles;  // each has three of its detail's points, then flags

    bool IsEmpty() const { return polygons.empty(); }
};
