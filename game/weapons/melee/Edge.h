#pragma once

#include <optional>
#include <vector>

#include "engine/objects/SceneObject.h"

class Collider;
class VRGunHandler;

/// A cutting edge. It looks along the whole way that it has come since the last frame, so that no swing is
/// too fast for it, and tells of each thing once for as long as it stays in it.
class Edge {
public:
    struct Cut {
        Ref<Collider> collider;
        Vector3 point;
    };

    /// What it has newly met, but for whoever wields the weapon. At a flat screen it meets only what is
    /// under the crosshair while a `HandMoves` strikes.
    std::vector<Cut> MoveTo(Vector3 start, Vector3 end, float radius, const VRGunHandler& weapon);
    /// It begins anew, wherever it is next.
    void Forget();

private:
    struct Line {
        Vector3 start, end;
    };

    std::optional<Line> last;
    /// Actors, or the owners of other colliders.
    std::vector<Ref<SceneObject>> inside;
};
