#pragma once

/// For who turns in steps: each push of the stick begins with a fifth of one, so that a tap aims, and goes on
/// with whole ones while it is held.
class TurnSteps {
public:
    /// To be called in each frame, with how far the stick leans.
    void Follow(float lean, float seconds);
    /// What is due in this frame, in degrees, for who pushes to that side: -1, 0 or 1.
    float Due(float side, float angle);
    /// The next one comes only after the usual time.
    void Wait() { sinceStep = 0; }

private:
    /// The side of the last step, until the stick is back in the middle.
    float snapped = 0, sinceStep = 0;
    /// Only a part of that step has been made.
    bool isTap = false;
};
