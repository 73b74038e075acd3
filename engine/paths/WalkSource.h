#pragma once

#include <cstdint>
#include <vector>

#include "engine/maths/Matrix.h"

/// Triangles in the world. `Cross(second - first, third - first)` points out of the ground: seen from above,
/// the corners of what one walks on go clockwise.
struct WalkTriangles {
    std::vector<Vector3> points;
    std::vector<std::uint32_t> corners;  // three a triangle
    std::vector<std::uint8_t> walkable;  // one a triangle; 0 for what only stands in the way
    std::vector<std::uint32_t> bodies;   // one a triangle; which source it is from, set by who asks

    void AddBox(const Matrix& place, Vector3 centre, Vector3 size);
    /// Ends the triangles that were added for one thing in this place.
    void Close(const Matrix& place, bool isWalkable);

    /// Whether all corners are there, and all points are numbers.
    bool IsSound() const;
};

/// A component that lends its shape to the ground that agents walk on or around. `WalkSurface` is the plain
/// one; whatever else has a shape of its own can implement this too.
class WalkSource {
public:
    virtual ~WalkSource() = default;
    virtual void AddTriangles(WalkTriangles& all) const = 0;
};
