#pragma once

#include <string>
#include <vector>

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

class Decal;

/// How a `CreateDecalMesh` looks for its surface.
struct RaycastingOptions {
    static void Describe(ClassOf<RaycastingOptions>& it);

    /// Of a corner that finds nothing.
    enum class UnplacedTriangleModes {
        removeTriangle,
        hideEntireDecal,
        hoverAtUpDistance,
        hoverAtMidDistance,
        hoverAtDownDistance,
        hoverAtMaxDistance
    };

    /// All when none is named.
    std::vector<std::string> layersToCastAgainst;
    bool raycastAgainstTriggers = false;
    float initialRaycastDistance = 300;
    /// Where the first ray meets nothing, it lies at its end.
    bool hoverIfInitialRaycastFails = false;
    /// How far before and behind that point the corners look.
    float decalMinRange = 4, decalMaxRange = 12;
    UnplacedTriangleModes unplacedTriangleMode = UnplacedTriangleModes::removeTriangle;
    bool localCastDirection = true;
    Vector3 castDirection = Vector3::Forward;

    /// Sets reach and edge of a decal that lies so far down the first ray.
    void Teach(Decal& decal, float distance) const;
};
