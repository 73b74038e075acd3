#include "engine/effects/SpiralGalaxy.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/maths/Random.h"

namespace {

/// Old and yellow in the middle, young and blue at the rim, with a pink one here and there.
Colour ColourAt(float radius, Random& random) {
    constexpr Colour Core{1, 0.86f, 0.66f}, Middle{0.62f, 0.7f, 1}, Rim{0.34f, 0.45f, 1},
        Pink{1, 0.42f, 0.72f};
    const Colour usual =
        radius < 0.3f ? Blend(Core, Middle, radius / 0.3f) : Blend(Middle, Rim, (radius - 0.3f) / 0.7f);
    const float dice = random.Float();
    return Blend(usual, dice < 0.1f ? Pink : Colour(), dice < 0.6f ? 0.6f : 0);
}

Star OnOrbit(Random& random) {
    const auto bell = [&] { return (random.Float() + random.Float() + random.Float() - 1.5f) / 1.5f; };
    const bool isInCore = random.Float() < 0.16f;
    const float radius = isInCore ? std::abs(bell()) * 0.22f : 0.1f + 0.9f * std::pow(random.Float(), 0.7f);
    Star star;
    star.place = {radius, random.Float(0, 2 * Pi), bell() * (0.02f + 0.07f * std::pow(1 - radius, 3.0f))};
    star.colour = ColourAt(radius, random);
    // For each bright one there are many faint ones; the rim has no edge.
    star.colour.a =
        std::min(0.1f / std::sqrt(random.Float(1e-4f, 1)), 3.0f) * std::clamp((1 - radius) * 3, 0.05f, 1.0f);
    return star;
}

}  // namespace

void SpiralGalaxy::Describe(ClassOf<SpiralGalaxy>& it) {
    it.Field("count", &SpiralGalaxy::count);
    it.Field("seed", &SpiralGalaxy::seed);
    it.Field("grain", &SpiralGalaxy::grain);
    it.Field("brightness", &SpiralGalaxy::brightness);
    it.Field("winding", &SpiralGalaxy::winding);
    it.Field("ovality", &SpiralGalaxy::ovality);
    it.Field("pace", &SpiralGalaxy::pace);
    it.Field("gas", &SpiralGalaxy::gas);
    it.Field("gasCover", &SpiralGalaxy::gasCover);
}

const std::shared_ptr<const std::vector<Star>>& SpiralGalaxy::Stars() {
    if (stars)
        return stars;
    Random random(seed);
    std::vector<Star> made(std::max(count, 0));
    for (Star& star : made)
        star = OnOrbit(random);
    SetStars(std::move(made));
    return stars;
}

void SpiralGalaxy::SetStars(std::vector<Star> others) {
    stars = std::make_shared<const std::vector<Star>>(std::move(others));
}
