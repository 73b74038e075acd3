#pragma once

#include <optional>

#include "engine/maths/Vector.h"

/// Where a straight way enters a body.
struct Entry {
    /// Of the way.
    float share = 0;
    Vector3 normal;
};

// Exact answers for the simple shapes, all around the origin. None if the way misses the body or starts in
// it.

std::optional<Entry> EnterBox(Vector3 from, Vector3 way, Vector3 halfSize);
std::optional<Entry> EnterSphere(Vector3 from, Vector3 way, float radius);
/// Upright; half of its height without the round ends.
std::optional<Entry> EnterCapsule(Vector3 from, Vector3 way, float radius, float halfHeight);
