/*
 * Meters out turning from a stick held to a side. `Follow` keeps the clock and notes the return to
 * rest, and `Due` then tells how far to turn in this frame. With steps of 30 degrees a push gives
 * 6 at once and 24 after a quarter of a second.
 */
#include "game/vehicles/driving/TurnSteps.h"

#include <cmath>
#include <utility>

void TurnSteps::Follow(float lean, float seconds) {
    // A worn stick never comes back to the very middle.
    constexpr float AtRest = 0.3f;
    sinceStep += seconds;
    if (std::abs(lean) < AtRest)
        snapped = 0;
}

float TurnSteps::Due(float side, float angle) {
    constexpr float ShareOfATap = 0.2f, SecondsATap = 0.25f, SecondsAStep = 0.4f;
    if (side == 0)
        return 0;
    if (std::exchange(snapped, side) != side) {
        sinceStep = 0;
        isTap = true;
        return side * angle * ShareOfATap;
    }
    // The clock runs on here, so the first whole step comes 0.4 seconds after the push and not
    // after this remainder.
    if (isTap && sinceStep > SecondsATap) {
        isTap = false;
        return side * angle * (1 - ShareOfATap);
    }
    if (sinceStep <= SecondsAStep)
        return 0;
    sinceStep = 0;
    return side * angle;
}
