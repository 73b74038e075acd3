#pragma once

/// Perlin noise: hills and hollows without jumps or repetition, about one a unit, from 0 to 1. The same place
/// has the same height on every machine.
float Noise(float x, float y);
