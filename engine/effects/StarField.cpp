#include "engine/effects/StarField.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Noise.h"
#include "engine/maths/Random.h"

namespace {

/// Near the plane of the band, in clouds with dark lanes between them.
Vector3 InBand(Random& random) {
    for (;;) {
        const Vector2 around = random.OnCircle();
        const float height = (random.Float() + random.Float() + random.Float() - 1.5f) * 0.22f;
        const float cloud = Noise(around.x * 5 + height * 9 + 20, around.y * 5 - height * 11 + 20);
        if (random.Float(0.25f, 0.75f) < cloud)
            return Vector3{around.x, height, around.y}.Normalized();
    }
}

Colour StarColour(Random& random) {
    constexpr Colour Cool{1, 0.72f, 0.5f}, Hot{0.62f, 0.76f, 1};
    const float heat = random.Float(-1, 1);
    Colour colour = Blend(Colour(), heat < 0 ? Cool : Hot, std::abs(heat));
    // As in the real sky: for each bright one there are many faint ones.
    colour.a = std::min(0.012f * std::pow(random.Float(1e-6f, 1), -0.75f), 12.0f);
    return colour;
}

}  // namespace

void StarField::Describe(ClassOf<StarField>& it) {
    it.Field("count", &StarField::count);
    it.Field("seed", &StarField::seed);
    it.Field("band", &StarField::band);
    it.Field("brightness", &StarField::brightness);
    it.Field("haze", &StarField::haze);
}

const std::shared_ptr<const std::vector<Star>>& StarField::Stars() {
    if (stars)
        return stars;
    Random random(seed);
    std::vector<Star> made(std::max(count, 0));
    for (Star& star : made)
        star = {random.Float() < band ? InBand(random) : random.OnSphere(), StarColour(random)};
    SetStars(std::move(made));
    return stars;
}

void StarField::SetStars(std::vector<Star> others) {
    stars = std::make_shared<const std::vector<Star>>(std::move(others));
}
