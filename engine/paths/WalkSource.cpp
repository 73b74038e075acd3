/*
 * Collects triangles thing by thing: shapes append points and corners, then `Close` must be called
 * before the next thing is added, as it tells the new triangles by their missing entry in
 * `walkable`.
 */
#include "engine/paths/WalkSource.h"

#include <algorithm>

bool WalkTriangles::IsSound() const {
    return corners.size() == walkable.size() * 3 &&
           std::ranges::all_of(corners, [this](auto corner) { return corner < points.size(); }) &&
           std::ranges::all_of(points, &Vector3::IsFinite);
}

// Corners are numbered 4 for high x, plus 2 for high y, plus 1 for high z: 6 is right, top, back.
void WalkTriangles::AddBox(const Matrix& place, Vector3 centre, Vector3 size) {
    const auto first = static_cast<std::uint32_t>(points.size());
    for (const float x : {-0.5f, 0.5f})
        for (const float y : {-0.5f, 0.5f})
            for (const float z : {-0.5f, 0.5f})
                points.push_back(place.Point(centre + Vector3{x, y, z}.Scaled(size)));
    for (const std::uint32_t corner : {2, 3, 6, 3, 7, 6,   // top
                                       0, 4, 1, 1, 4, 5,   // bottom
                                       0, 1, 2, 1, 3, 2,   // left
                                       4, 6, 5, 5, 6, 7,   // right
                                       0, 2, 4, 2, 6, 4,   // back
                                       1, 5, 3, 3, 5, 7})  // front
        corners.push_back(first + corner);
}

void WalkTriangles::Close(const Matrix& place, bool isWalkable) {
    // A mirrored object would show its underside.
    if (Dot(Cross(place.right, place.up), place.forward) < 0)
        for (std::size_t i = walkable.size() * 3; i < corners.size(); i += 3)
            std::swap(corners[i], corners[i + 1]);
    walkable.resize(corners.size() / 3, isWalkable);
}
