#pragma once

#include "engine/maths/Quaternion.h"

enum class BodyPart { Head, LeftHand, RightHand };

/// Where a part of the player's body is, as seen from the middle of the floor. A hand's forward axis is the
/// way it points, its up axis the side of its thumb.
struct TrackedPose {
    /// Otherwise the rest is as it was when it was last seen.
    bool isTracked = false;
    Vector3 position;
    Quaternion rotation;
    Vector3 velocity;
    /// The axis it turns about, as long as the degrees that it turns in a second.
    Vector3 spin;
};
