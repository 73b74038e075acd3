#pragma once

#include "engine/maths/Vector.h"

class Transform;

/// Tells a driver who pushes in vain to back up, or which building of their own is in the way: it may stand
/// below the view.
class BarredWay {
public:
    /// In each frame. The way is zero while the stick rests, and the reach goes from the middle to the nose.
    void Follow(const Transform& hull, Vector3 way, float reach);

private:
    Vector3 pushedAt;
    float seconds = 0;
    bool isTold = false;
};
