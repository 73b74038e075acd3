#include "engine/look/Sight.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>

#include "engine/maths/Numbers.h"

namespace {

/// What every driver of OpenGL 4.1 can draw.
constexpr int LongestSide = 16384;

}  // namespace

Sight Sight::Through(const Lens& lens, const Matrix& place, int width, int height) {
    if (width <= 0 || height <= 0 || std::max(width, height) > LongestSide)
        throw std::invalid_argument("A picture must be from 1 to " + std::to_string(LongestSide) +
                                    " pixels wide and high.");
    if (!(lens.nearest > 0 && lens.farthest > lens.nearest && lens.fieldOfView > 0 && lens.fieldOfView < 180))
        throw std::invalid_argument("A camera needs 0 < nearest < farthest, and 0 < fieldOfView < 180.");
    const float up =
        lens.orthographicSize > 0 ? lens.orthographicSize : std::tan(lens.fieldOfView / 2 * ToRadians);
    const float across = up * float(width) / float(height);
    return {.place = place,
            .width = width,
            .height = height,
            .lens = lens,
            .left = -across,
            .right = across,
            .bottom = -up,
            .top = up};
}

bool Sight::Sees(Vector3 centre, float radius) const {
    return SeesBetween(centre, centre, radius, lens.farthest);
}

bool Sight::SeesBetween(Vector3 from, Vector3 to, float radius, float reach) const {
    const auto seen = [&](Vector3 point) {
        point -= place.origin;
        return Vector3{Dot(point, place.right), Dot(point, place.up), Dot(point, place.forward)};
    };
    const Vector3 a = seen(from), b = seen(to);
    if (std::max(a.z, b.z) < -radius || std::min(a.z, b.z) > reach + radius)
        return false;
    const auto within = [&](float asideA, float asideB, float edge) {
        return lens.orthographicSize > 0 ? std::min(asideA, asideB) - edge <= radius
                                         : std::min(asideA - edge * a.z, asideB - edge * b.z) <=
                                               radius * std::sqrt(1 + edge * edge);
    };
    return within(a.x, b.x, right) && within(-a.x, -b.x, -left) && within(a.y, b.y, top) &&
           within(-a.y, -b.y, -bottom);
}

bool Sight::IsShadedBy(Vector3 centre, float radius) const {
    if (quality.shadows == Quality::Shadows::None)
        return false;
    // The ground may lie below the viewer, or below what throws the shadow.
    constexpr float Slope = 10, LowestSun = 0.02f;
    const float ground = std::min(place.origin.y - Slope, centre.y - radius);
    const float length = (centre.y + radius - ground) / std::max(toSun.y, LowestSun);
    return SeesBetween(centre, centre - toSun * length, radius,
                       std::min(quality.ShadowReach(), lens.farthest));
}

float Sight::ShareOf(float radius, float distance) const {
    // The wide view of a headset has more pixels, not smaller things.
    if (lens.orthographicSize <= 0)
        return radius / (std::min((top - bottom) / 2, 0.6f) * std::max(distance, lens.nearest));
    return radius / lens.orthographicSize;
}
