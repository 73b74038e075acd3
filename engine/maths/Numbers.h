#pragma once

#include <numbers>

inline constexpr float Pi = std::numbers::pi_v<float>;
inline constexpr float ToRadians = Pi / 180;
inline constexpr float ToDegrees = 180 / Pi;

// Three ways to a whole number. Each rule of the game has its own, and peers must agree on it. A number too
// large for an int becomes the nearest int; one that is no number becomes 0.

/// Toward zero: 2.9 gives 2, -2.9 gives -2.
int Truncate(double value);
/// To the nearest, halves to the even neighbour: 2.5 gives 2, 3.5 gives 4.
int RoundToEven(double value);
/// To the nearest, halves away from zero: 2.5 gives 3, -2.5 gives -3.
int RoundToNearest(double value);

/// The nearest multiple of a step, halves to the even one; a step of 0 leaves the value as it is.
float Snap(float value, float step);

/// Kept within 0 and 1.
float Clamp01(float value);
/// Between a (0) and b (1); the share is kept within 0 and 1.
float Blend(float a, float b, float share);
/// From one value toward another by at most `distance`.
float MoveToward(float from, float to, float distance);
/// Which share blends a and b to this value; 0 when both are equal.
float InverseBlend(float a, float b, float value);
/// Counts from 0 up to a length and starts over, below 0 too: -1 in 360 gives 359.
float Repeat(float value, float length);
/// Counts from 0 up to a length and back again.
float PingPong(float value, float length);
