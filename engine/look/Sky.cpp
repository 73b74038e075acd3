/*
 * Computes the light of a sky from a few colours and paints it as a picture of all directions. The
 * constructor turns the colours of the air into light, `LightFrom` blends them by height, and
 * `WithClouds` lays a veil of noise over the result. `Painted` runs both for the pixels, on four
 * threads, and converts to bytes last, so that all blending is done on light.
 */
#include "engine/look/Sky.h"

#include <algorithm>
#include <array>
#include <thread>

#include "engine/look/Light.h"
#include "engine/maths/Noise.h"
#include "engine/maths/Numbers.h"

namespace {

// Rises from 0 to 1 without a kink at either end; `from` and `to` must differ. Half way between
// them it gives 0.25 * (3 - 1) = 0.5.
float Smooth(float from, float to, float value) {
    const float share = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

/// Thin clouds, drawn long by the wind: 0 is clear.
float Veil(float x, float y) {
    float sum = 0, share = 0.5f;
    for (int octave = 0; octave < 5; octave++) {
        sum += Noise(x, y) * share;
        x = x * 2.03f + 17;
        y = y * 2.03f + 5;
        share /= 2;
    }
    return sum;
}

Pixel Shown(Vector3 light) {
    const Colour colour = Colour{light.x, light.y, light.z}.ToGamma();
    const auto byte = [](float share) { return std::uint8_t(RoundToNearest(Clamp01(share) * 255)); };
    return {byte(colour.r), byte(colour.g), byte(colour.b)};
}

}  // namespace

Sky::Sky(const Air& air)
    : top(LightOf(air.skyTop)),
      horizon(LightOf(air.skyHorizon)),
      ground(LightOf(air.ground)),
      clouds(air.clouds) {}

Vector3 Sky::LightFrom(Vector3 direction) const {
    // At the horizon the exponent is 0, which leaves `horizon` alone; straight up the share of
    // `top` is 1 - e^-5, about 0.993.
    const Vector3 light = Blend(horizon, top, 1 - std::exp(-std::max(direction.y, 0.0f) * 5));
    return Blend(light, ground, Smooth(0, 0.35f, -direction.y));
}

Vector3 Sky::WithClouds(Vector3 light, Vector3 direction) const {
    // Follows the direction up to a flat layer of clouds. The lower bound keeps the division
    // finite at the horizon.
    const float flat = 1 / std::max(direction.y, 0.03f);
    const float noise = Veil(direction.x * flat * 0.55f + 60, direction.z * flat * 0.22f + 60);
    // More clouds lower both thresholds: 0 needs noise of 0.75 to 1.05, 1 only 0.15 to 0.55. The
    // second factor fades the veil out towards the horizon.
    const float veil =
        Smooth(0.75f - clouds * 0.6f, 1.05f - clouds * 0.5f, noise) * Smooth(0.01f, 0.2f, direction.y);
    return Blend(light, horizon * 1.1f, veil * 0.75f);
}

Image Sky::Painted() const {
    // Without clouds the light depends on height alone, so one column is enough.
    Image picture(clouds > 0 ? 1024 : 1, 512);
    const auto paintRow = [&](int y) {
        // Row 0 looks almost straight down and the last row almost straight up; `ShowAirBefore` in
        // SkyDome.cpp relies on this when it looks up a direction.
        const float rise = ((float(y) + 0.5f) / float(picture.Height()) - 0.5f) * Pi;
        const Vector3 light = LightFrom({0, std::sin(rise), std::cos(rise)});
        const Pixel clear = Shown(light);
        for (int x = 0; x < picture.Width(); x++) {
            const float turn = ((float(x) + 0.5f) / float(picture.Width()) - 0.5f) * 2 * Pi;
            const Vector3 direction{std::sin(turn) * std::cos(rise), std::sin(rise),
                                    std::cos(turn) * std::cos(rise)};
            picture.At(x, y) = clouds > 0 && rise > 0 ? Shown(WithClouds(light, direction)) : clear;
        }
    };
    {
        std::array<std::jthread, 4> painters;  // together they are done before anybody sees the frame stutter
        for (int first = 0; first < std::ssize(painters); first++)
            painters[std::size_t(first)] = std::jthread([&, first] {
                // Each thread takes every fourth row, so no two write the same pixel, and the
                // cloudy upper half is shared out evenly. The threads are joined at the end of the
                // block, before the picture is returned.
                for (int y = first; y < picture.Height(); y += int(painters.size()))
                    paintRow(y);
            });
    }
    return picture;
}
