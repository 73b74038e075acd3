#include "engine/look/Sky.h"

#include <algorithm>

#include "engine/look/Light.h"
#include "engine/maths/Noise.h"

namespace {

float Smooth(float from, float to, float value) {
    const float share = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

/// Thin clouds, drawn long by the wind: 0 is clear.
float Veil(float x, float y) {
    float sum = 0, share = 0.5f;
    for (int octave = 0; octave < 6; octave++) {
        sum += Noise(x, y) * share;
        x = x * 2.03f + 17;
        y = y * 2.03f + 5;
        share /= 2;
    }
    return sum;
}

}  // namespace

Sky::Sky(const Air& air, const SunLight& sun, Vector3 toSun)
    : top(LightOf(air.skyTop)),
      horizon(LightOf(air.skyHorizon)),
      ground(LightOf(air.ground)),
      sunColour(LightOf(sun.colour) * (sun.strength > 0 ? 1.0f : 0.0f)),
      toSun(toSun),
      sunHaze(air.sunHaze),
      clouds(air.clouds) {}

Vector3 Sky::LightFrom(Vector3 direction) const {
    const float rise = std::max(direction.y, 0.0f);
    const float toward = std::max(Dot(direction, toSun), 0.0f);
    Vector3 light = Blend(horizon, top, 1 - std::exp(-rise * 5));
    const float haze =
        std::pow(toward, 9.0f) * 0.35f + std::pow(toward, 60.0f) * 0.8f + std::pow(toward, 420.0f) * 2;
    light += sunColour * (haze * sunHaze);
    if (clouds > 0 && rise > 0.01f) {
        const float flat = 1 / std::max(rise, 0.03f);
        const float noise = Veil(direction.x * flat * 0.55f + 60, direction.z * flat * 0.22f + 60);
        const float veil =
            Smooth(0.75f - clouds * 0.6f, 1.05f - clouds * 0.5f, noise) * Smooth(0.01f, 0.2f, rise);
        light = Blend(light, (horizon + sunColour * (0.3f + std::pow(toward, 3.0f) * sunHaze)) * 0.8f,
                      veil * 0.75f);
    }
    return Blend(light, ground, Smooth(0, 0.35f, -direction.y));
}
