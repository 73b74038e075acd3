/*
 * Turns a component's box, mesh or grid of heights into triangles in the world. `AddTriangles`
 * picks the shape, whose points are appended behind those of other sources, and `Close` then
 * settles winding and walkability for all of them. Shapes whose numbers don't fit together end in
 * an exception.
 */
#include "engine/paths/WalkSurface.h"

#include <stdexcept>

#include "engine/objects/SceneObject.h"

void WalkSurface::Describe(ClassOf<WalkSurface>& it) {
    it.Field("shape", &WalkSurface::shape);
    it.Field("size", &WalkSurface::size);
    it.Field("points", &WalkSurface::points);
    it.Field("triangles", &WalkSurface::triangles);
    it.Field("heights", &WalkSurface::heights);
    it.Field("columns", &WalkSurface::columns);
    it.Field("isWalkable", &WalkSurface::isWalkable);
}

void WalkSurface::AddTriangles(WalkTriangles& all) const {
    switch (shape) {
        case WalkShape::Box:
            all.AddBox(transform.World(), {}, size);
            break;
        case WalkShape::Mesh:
            AddMesh(all);
            break;
        case WalkShape::Heights:
            AddHeights(all);
            break;
    }
    // Comes last because it handles every triangle added since the previous `Close`.
    all.Close(transform.World(), isWalkable);
}

void WalkSurface::AddMesh(WalkTriangles& all) const {
    const auto first = static_cast<std::uint32_t>(all.points.size());
    if (triangles.size() % 3 != 0)
        throw std::runtime_error("three numbers are needed for each triangle");
    // All corners are checked before anything is appended, so an exception leaves `all` as it was.
    for (const int corner : triangles)
        if (corner < 0 || static_cast<std::size_t>(corner) >= points.size())
            throw std::runtime_error("a triangle has corner " + std::to_string(corner) + " of " +
                                     std::to_string(points.size()) + " points");
    for (const Vector3 point : points)
        all.points.push_back(transform.PointToWorld(point));
    // Corners count from this object's first point: with 100 points already there, corner 2
    // becomes 102.
    for (const int corner : triangles)
        all.corners.push_back(first + static_cast<std::uint32_t>(corner));
}

void WalkSurface::AddHeights(WalkTriangles& all) const {
    const auto first = static_cast<std::uint32_t>(all.points.size());
    const int count = static_cast<int>(heights.size());
    // At least two rows and columns are needed, as the positions below divide by one less than
    // each. Testing `columns` first also keeps the remainder from dividing by 0.
    if (columns < 2 || count % columns != 0 || count / columns < 2)
        throw std::runtime_error(std::to_string(count) + " heights do not fill rows of " +
                                 std::to_string(columns));
    const int rows = count / columns;
    // Six heights in 3 columns make 2 rows; number 4 is in column 1 of row 1, so x is 1 / 2 - 0.5
    // = 0 and z is 1 / 1 - 0.5 = 0.5. Heights are taken as they are, without `size.y`.
    for (int i = 0; i < count; ++i) {
        const float x = static_cast<float>(i % columns) / static_cast<float>(columns - 1) - 0.5f;
        const float z = static_cast<float>(i / columns) / static_cast<float>(rows - 1) - 0.5f;
        all.points.push_back(
            transform.PointToWorld({x * size.x, heights[static_cast<std::size_t>(i)], z * size.z}));
    }
    const auto width = static_cast<std::uint32_t>(columns);
    for (std::uint32_t row = 0; row + 1 < static_cast<std::uint32_t>(rows); ++row)
        for (std::uint32_t column = 0; column + 1 < width; ++column) {
            const std::uint32_t corner = first + row * width + column;
            // Two triangles for each cell, both facing up. With a width of 3, the cell at corner 1
            // gives 1, 4, 2 and 2, 4, 5.
            for (const std::uint32_t step : {0u, width, 1u, 1u, width, width + 1})
                all.corners.push_back(corner + step);
        }
}
