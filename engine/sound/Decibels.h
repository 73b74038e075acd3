#pragma once

#include <cmath>

/// What is this quiet or quieter is silent.
constexpr float SilentDecibels = -80;

/// Of a level from 0, silent, to 1, as sliders and preferences have it.
inline float DecibelsOf(float level) {
    return level > 0 ? std::fmax(20 * std::log10(level), SilentDecibels) : SilentDecibels;
}

/// By how much decibels make a sound louder; 0 changes nothing.
inline float LevelOf(float decibels) {
    return decibels > SilentDecibels ? std::pow(10.0f, decibels / 20) : 0;
}
