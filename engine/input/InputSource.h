#pragma once

#include "engine/input/Key.h"

class Input;

/// A device that players use, or something that plays in their place.
class InputSource {
public:
    virtual ~InputSource() = default;

    /// Tells the input what has changed since the last frame.
    virtual void Read(Input& input) = 0;
    /// Tells where head and hands are by now; called once more in each frame, before limbs follow them.
    virtual void ReadPoses(Input& /*input*/) {}
    /// Lets a hand feel something, from 0 to 1, in place of what it feels now. A frequency of 0 is the
    /// device's own.
    virtual void Vibrate(Side /*side*/, float /*strength*/, float /*seconds*/, float /*frequency*/) {}
};
