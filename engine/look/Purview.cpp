#include "engine/look/Purview.h"

#include <algorithm>
#include <cmath>

namespace {

/// In a plain picture, shadows of what is smaller would be no more than a few pixels.
constexpr float SmallestPlainShade = 0.7f;
/// Metres by which the ground may lie below the viewer, or below what throws a shadow on it.
constexpr float Slope = 20;
/// Of the height that the sun's light loses on each metre. A lower sun's shadows count as no longer.
constexpr float LowestSun = 0.02f;

}  // namespace

Purview::Purview(const Sight& sight) : sight(sight) {
    const Matrix& place = sight.place;
    const bool isFlat = sight.lens.orthographicSize > 0;
    const auto edge = [&](Vector3 aside, float end) -> Edge {
        const Vector3 outward = isFlat ? aside : (aside - place.forward * end) / std::sqrt(1 + end * end);
        return {outward, Dot(outward, place.origin) + (isFlat ? end : 0)};
    };
    edges = {edge(place.right, sight.right), edge(-place.right, -sight.left), edge(place.up, sight.top),
             edge(-place.up, -sight.bottom), Edge{-place.forward, -Dot(place.forward, place.origin)}};
    shadowReach = isFlat ? sight.lens.farthest : std::min(sight.quality.ShadowReach(), sight.lens.farthest);
}

bool Purview::Sees(Vector3 centre, float radius) const {
    return Sees({centre, radius}, {centre, radius}, sight.lens.farthest);
}

bool Purview::Sees(const Ball& from, const Ball& to, float reach) const {
    const auto isWithin = [&](const Edge& edge) {
        return Dot(edge.outward, from.centre) - edge.place <= from.radius ||
               Dot(edge.outward, to.centre) - edge.place <= to.radius;
    };
    return std::ranges::all_of(edges, isWithin) &&
           isWithin({sight.place.forward, Dot(sight.place.forward, sight.place.origin) + reach});
}

bool Purview::SeesShadowOf(Vector3 centre, float radius) const {
    const Quality& quality = sight.quality;
    if (quality.shadows == Quality::Shadows::None || (quality.isPlain && radius < SmallestPlainShade))
        return false;
    if (sight.sunlight != Vector3::Zero) {
        const float ground = std::min(sight.place.origin.y, centre.y - radius) - Slope;
        const float length = (centre.y + radius - ground) / std::max(-sight.sunlight.y, LowestSun);
        if (Sees({centre, radius}, {centre + sight.sunlight * length, radius}, shadowReach))
            return true;
    }
    return std::ranges::any_of(spots, [&](const Spot& spot) {
        const float distance = Distance(spot.place, centre);
        if (distance > spot.range + radius)
            return false;
        const float growth = spot.range / distance;
        return distance <= radius ||
               Sees({centre, radius}, {spot.place + (centre - spot.place) * growth, radius * growth},
                    sight.lens.farthest);
    });
}
