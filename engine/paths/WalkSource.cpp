#include "engine/paths/WalkSource.h"

#include <algorithm>

bool WalkTriangles::IsSound() const {
    return corners.size() == walkable.size() * 3 &&
           std::ranges::all_of(corners, [this](auto corner) { return corner < points.size(); }) &&
           std::ranges::all_of(points, &Vector3::IsFinite);
}
