#pragma once

#include <span>
#include <vector>

#include "engine/maths/Vector.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

class btCollisionWorld;

/// Whom a query finds.
struct Seen {
    LayerMask layers;
    Triggers triggers;

    bool operator()(const Collider& collider) const;
};

struct Met {
    Collider* collider = nullptr;
    /// Of the way.
    float share = 1;
    Vector3 normal;
    int triangle = -1;
};

enum class Which { Nearest, All };

/// The first surfaces of the colliders on a straight way, in no order, or that of the nearest one alone.
std::vector<Met> CastRay(btCollisionWorld& world, Vector3 from, Vector3 way, Seen seen, Which which);

/// What each of some parallel ways meets first; without a collider when that is nothing. Neighbours in the
/// list start side by side.
std::vector<Met> CastRays(btCollisionWorld& world, std::span<const Vector3> from, Vector3 way, Seen seen);
