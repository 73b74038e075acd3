#pragma once

#include "engine/maths/Quaternion.h"

/// Where a ship is that comes in to land, seen from where it will stand. It loses its speed first, with its
/// nose raised, and comes down the last metres straight.
struct ShipApproach {
    /// `left` is the share of the time that remains.
    ShipApproach(Vector3 start, float left)
        : position(start.Flat() * (left * left * left * left) + Vector3::Up * (start.y * left * left)),
          rotation(Quaternion::Euler(Flare * 4 * left * left * (1 - left * left), 0, 0)) {}

    Vector3 position;
    Quaternion rotation;

private:
    static constexpr float Flare = -14;
};
