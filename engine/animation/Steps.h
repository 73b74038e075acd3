#pragma once

#include <array>

#include "engine/maths/Vector.h"

/// Two feet that nobody tracks: they stand where they are until the body has moved or turned too far from
/// them, and then step after it, one at a time.
class Steps {
public:
    struct Foot {
        Vector3 place;
        /// About the vertical, in degrees.
        float heading = 0;
        /// Lifted from the ground, in metres.
        float height = 0;

        // While it steps.
        Vector3 from;
        float fromHeading = 0;
        float progress = 1;

        bool IsStepping() const { return progress < 1; }
    };

    /// Where each foot would stand if the body were at rest, and how large the body is: 1 is 1.8 m.
    void Follow(const std::array<Vector3, 2>& restPlaces, float heading, float size, float seconds);
    /// Puts both feet there at once.
    void Reset(const std::array<Vector3, 2>& restPlaces, float heading);

    const Foot& operator[](std::size_t foot) const { return feet[foot]; }

private:
    std::array<Foot, 2> feet;
    Vector3 middle;
    Vector3 velocity;
    bool hasStood = false;
};
