#pragma once

#include "engine/maths/Vector.h"

/// How something heavy rocks when it is pushed: it swings back, a little beyond, and comes to rest.
struct Rocking {
    /// In degrees about each axis, by now, and how fast that changes.
    Vector3 offset, speed;

    bool IsAt(Vector3 rest) const { return offset == rest && speed == Vector3::Zero; }
    /// It rests as soon as it swings by less than that many degrees.
    void Go(Vector3 rest, float seconds, float stillness = 0.05f);
};
