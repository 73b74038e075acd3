#include "engine/input/KeyState.h"

#include <cmath>

void KeyState::Set(float to) {
    value = to;
    // Triggers tremble. One that is held half way must not go down and up all the time.
    const float halfWay = isHeld ? 0.4f : 0.5f;
    const bool isHeldNow = std::abs(value) >= halfWay;
    wentDown |= isHeldNow && !isHeld;
    wentUp |= !isHeldNow && isHeld;
    isHeld = isHeldNow;
}
