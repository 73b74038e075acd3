#pragma once

#include "engine/maths/Vector.h"

/// One touch of a brush, as shares of the land: 1 is the width of a half, which is a square. Places count
/// from the land's north-east corner: 1 to the west, and 2 to the south.
struct GroundDab {
    /// `Cut` makes a hole of a cell, and `MendAll` makes all of them ground again.
    /// `Roll` shapes it anew. `Resize` brings it to a land of another size. `TakeBack` undoes the whole
    /// stroke that it belongs to, and `DoAgain` brings it back.
    enum class Kind { Raise, Lower, Smooth, Level, Paint, Cut, Roll, Resize, MendAll, TakeBack, DoAgain };

    /// A stranger's numbers are brought within what a brush does. False if one is no number.
    bool Tame();

    Kind kind = Kind::Raise;
    Vector2 place;
    float radius = 0.1f;
    /// By which share of the highest ground `Raise` and `Lower` change it in the middle; of the others, how
    /// far they come in one touch, up to 1.
    float force = 0.01f;
    /// To which `Level` brings it, as a share of the highest ground.
    float height = 0;
    /// With which of the ground's four layers `Paint` paints, from 0 on; what `Roll` grows the land from; and
    /// the size to which `Resize` brings it, from 1 to 5.
    int number = 0;
};
