#pragma once

#include "engine/maths/Vector.h"

/// Tells a thrust from other swings, and times the dash that follows it.
class Lunge {
public:
    struct Arm {
        /// Of the blade, as seen from the body.
        Vector3 velocity;
        /// Where the blade points, and where the body faces.
        Vector3 blade, facing;
        /// From the head to the hand, seen from above.
        float stretch = 0;
    };

    /// True for each frame in which the player is to move.
    bool Pass(float seconds, const Arm& arm);

private:
    void Watch(const Arm& arm);

    int lungeFrames = 0;
    bool lunge = false;
    float lungeTimer = 0.25f;
    float cooldown = 0;
};
