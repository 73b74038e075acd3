/*
 * Relates a camera's picture to the world before it. `Through` turns a lens and a size in pixels
 * into edges one metre ahead; the other methods use the lens, those edges and the held things to
 * judge apparent size and to pull held things closer.
 */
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
    // Negated as a whole, so that a lens with NaN in it is refused too.
    if (!(lens.nearest > 0 && lens.farthest > lens.nearest && lens.fieldOfView > 0 && lens.fieldOfView < 180))
        throw std::invalid_argument("A camera needs 0 < nearest < farthest, and 0 < fieldOfView < 180.");
    // Half the height one metre ahead: 90 degrees give tan 45° = 1, and 128 by 64 pixels then make
    // `across` 2.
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

float Sight::ShareOf(float radius, float distance) const {
    // The wide view of a headset has more pixels, not smaller things.
    if (lens.orthographicSize <= 0)
        return radius / (std::min((top - bottom) / 2, 0.6f) * std::max(distance, lens.nearest));
    return radius / lens.orthographicSize;
}

bool Sight::DrawsNearer(SceneObject& object) const {
    if (heldNearness >= 1 || head)
        return false;
    const Ref<SceneObject> root = object.Root();
    return std::ranges::find(held, root) != held.end();
}

// Size and distance from the camera shrink by one factor, so the outline in the picture stays: at
// 0.5, a thing 4 m ahead stands 2 m ahead at half its size.
Matrix Sight::Nearer(const Matrix& thing) const {
    return {thing.right * heldNearness, thing.up * heldNearness, thing.forward * heldNearness,
            Blend(place.origin, thing.origin, heldNearness)};
}
