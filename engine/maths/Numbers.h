#pragma once

#include <numbers>

inline constexpr float Pi = std::numbers::pi_v<float>;
inline constexpr float ToRadians = Pi / 180;
inline constexpr float ToDegrees = 180 / Pi;
