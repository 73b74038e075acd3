#pragma once

#include "engine/maths/Vector.h"

class GunHandles;

/// What this player, as a driver, does with the sticks. They count only for hands that are on the handles.
struct Sticks {
    /// A stick turns, lifts and sinks when it leans further than this.
    static constexpr float Deflected = 0.6f;

    /// Whether the leading hand holds its handle; without that `move` is zero.
    bool hasControl = false;
    Vector2 move;
    /// Zero unless both handles are held.
    Vector2 turn;

    /// The right hand leads and the left one moves, unless the player has swapped the sticks. `byMainHand`,
    /// the main hand leads and turns whichever it is.
    static Sticks Of(const GunHandles& handles, bool byMainHand = false);
    /// -1, 0 or 1.
    static float Push(float lean) { return lean > Deflected ? 1.0f : lean < -Deflected ? -1.0f : 0.0f; }
};
