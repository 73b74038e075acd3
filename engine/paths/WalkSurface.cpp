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
            AddBox(all);
            break;
        case WalkShape::Mesh:
            AddMesh(all);
            break;
        case WalkShape::Heights:
            AddHeights(all);
            break;
    }
    // A mirrored object would show its underside.
    const Matrix& world = transform.World();
    if (Dot(Cross(world.right, world.up), world.forward) < 0)
        for (std::size_t i = all.walkable.size() * 3; i < all.corners.size(); i += 3)
            std::swap(all.corners[i], all.corners[i + 1]);
    all.walkable.resize(all.corners.size() / 3, isWalkable);
}

void WalkSurface::AddBox(WalkTriangles& all) const {
    const auto first = static_cast<std::uint32_t>(all.points.size());
    for (const float x : {-0.5f, 0.5f})
        for (const float y : {-0.5f, 0.5f})
            for (const float z : {-0.5f, 0.5f})
                all.points.push_back(transform.PointToWorld(Vector3{x, y, z}.Scaled(size)));
    for (const std::uint32_t corner : {2, 3, 6, 3, 7, 6,   // top
                                       0, 4, 1, 1, 4, 5,   // bottom
                                       0, 1, 2, 1, 3, 2,   // left
                                       4, 6, 5, 5, 6, 7,   // right
                                       0, 2, 4, 2, 6, 4,   // back
                                       1, 5, 3, 3, 5, 7})  // front
        all.corners.push_back(first + corner);
}

void WalkSurface::AddMesh(WalkTriangles& all) const {
    const auto first = static_cast<std::uint32_t>(all.points.size());
    if (triangles.size() % 3 != 0)
        throw std::runtime_error("three numbers are needed for each triangle");
    for (const int corner : triangles)
        if (corner < 0 || static_cast<std::size_t>(corner) >= points.size())
            throw std::runtime_error("a triangle has corner " + std::to_string(corner) + " of " +
                                     std::to_string(points.size()) + " points");
    for (const Vector3 point : points)
        all.points.push_back(transform.PointToWorld(point));
    for (const int corner : triangles)
        all.corners.push_back(first + static_cast<std::uint32_t>(corner));
}

void WalkSurface::AddHeights(WalkTriangles& all) const {
    const auto first = static_cast<std::uint32_t>(all.points.size());
    const int count = static_cast<int>(heights.size());
    if (columns < 2 || count % columns != 0 || count / columns < 2)
        throw std::runtime_error(std::to_string(count) + " heights do not fill rows of " +
                                 std::to_string(columns));
    const int rows = count / columns;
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
            for (const std::uint32_t step : {0u, width, 1u, 1u, width, width + 1})
                all.corners.push_back(corner + step);
        }
}
