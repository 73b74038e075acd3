#include "game/world/generator/PerlinGenerator.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Noise.h"

namespace {

std::uint8_t ByteOfShare(float share) {
    return std::uint8_t(std::lround(std::clamp(share, 0.0f, 1.0f) * 255));
}

float NoiseInWindow(const PerlinGenerator& window, int x, int y, float fineness) {
    const float width = window.noiseScale * fineness;
    return Noise(window.perlinOffset.x + width * float(x) / float(window.perlinTextureSizeX),
                 window.perlinOffset.y + width * float(y) / float(window.perlinTextureSizeY));
}

}  // namespace

float PerlinGenerator::SampleNoise(int x, int y) const {
    return NoiseInWindow(*this, x, y, 1) * heightScale;
}

Image PerlinGenerator::GenerateNoise() const {
    Image heights(perlinTextureSizeX, perlinTextureSizeY);
    for (int y = 0; y < heights.Height(); ++y)
        for (int x = 0; x < heights.Width(); ++x) {
            const std::uint8_t height = ByteOfShare(SampleNoise(x, y));
            heights.At(x, y) = {height, height, height};
        }
    return heights;
}

Image PerlinGenerator::GenerateSplat() const {
    // The finer window of the next half begins where this one's ends.
    constexpr float Finer = 3;
    PerlinGenerator fine = *this;
    fine.perlinOffset = perlinOffset * Finer;
    Image weights(perlinTextureSizeX, perlinTextureSizeY);
    for (int y = 0; y < weights.Height(); ++y)
        for (int x = 0; x < weights.Width(); ++x) {
            const float height = SampleNoise(x, y), patches = NoiseInWindow(fine, x, y, Finer);
            weights.At(x, y) = {ByteOfShare(patches), ByteOfShare(1 - height - patches),
                                ByteOfShare(height - patches + 0.45f), 0};
        }
    return weights;
}
