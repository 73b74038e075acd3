/*
 * Takes the least of three speeds: the full one, one from which even braking still stops in time,
 * and one proportional to what is left.
 */
#include "engine/maths/HeavyTurn.h"

#include <algorithm>
#include <cmath>

float HeavyTurn::Go(float left, float fastest, float seconds) {
    constexpr float EaseBelow = 0.03f;
    const float wanted =
        std::min({fastest, std::sqrt(2 * left * fastest / secondsToBrake), left / EaseBelow});
    // Speed is gained gradually, but a lower wanted pace holds at once.
    pace = std::min(wanted, pace + fastest / secondsToStart * seconds);
    return pace * seconds;
}
