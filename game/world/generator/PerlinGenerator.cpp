/*
 * Reads the shared noise through a window that is moved, widened and scaled.
 */
#include "game/world/generator/PerlinGenerator.h"

#include "engine/maths/Noise.h"

float PerlinGenerator::SampleNoise(float across, float up) const {
    return Noise(perlinOffset.x + noiseScale * across, perlinOffset.y + noiseScale * up) * heightScale;
}
