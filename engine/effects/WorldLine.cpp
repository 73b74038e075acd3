#include "engine/effects/WorldLine.h"

#include "engine/objects/Transform.h"

void WorldLine::Describe(ClassOf<WorldLine>& it) {
    it.Inherits<LineLook>();
    it.Field("points", &WorldLine::points);
    it.Field("isLocal", &WorldLine::isLocal);
}

std::vector<Vector3> WorldLine::PointsInWorld() const {
    std::vector<Vector3> inWorld = points;
    if (isLocal)
        for (Vector3& point : inWorld)
            point = transform.PointToWorld(point);
    return inWorld;
}
