/*
 * Finds where a straight way first enters a box, sphere or upright capsule, as a share of the way
 * with the surface normal there. Round surfaces share one quadratic, which the capsule asks for
 * its side and both ends; the box is cut axis by axis.
 */
#include "engine/physics/RayEntry.h"

#include <algorithm>
#include <cmath>

namespace {

/// The first share at which a way comes so near to the middle, by a quadratic equation.
std::optional<float> Reach(Vector3 from, Vector3 way, float radius) {
    const double a = way.LengthSquared(), b = Dot(from, way),
                 c = double(Dot(from, from)) - double(radius) * radius;
    const double root = b * b - a * c;
    // A way that doesn't approach the middle has no entry; this also stops one of no length before
    // it divides by a = 0.
    if (c < 0 || b >= 0 || root < 0)
        return {};
    // From x = -3 along 4 to radius 1: a = 16, b = -12, c = 8, so the share is (12 - 4) / 16 =
    // 0.5.
    const double share = (-b - std::sqrt(root)) / a;
    return share <= 1 ? std::optional(float(share)) : std::nullopt;
}

}  // namespace

std::optional<Entry> EnterBox(Vector3 from, Vector3 way, Vector3 halfSize) {
    // Stays below 0 when the start is inside on all axes, which the last line then rejects.
    Entry entry{-1, {}};
    float exit = 1;
    for (float Vector3::* axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        const float start = from.*axis, length = way.*axis, half = halfSize.*axis;
        if (length == 0) {
            if (std::abs(start) > half)
                return {};
            continue;
        }
        const float sign = length > 0 ? 1.0f : -1.0f;
        const float in = (-half * sign - start) / length, out = (half * sign - start) / length;
        exit = std::min(exit, out);
        if (in > entry.share) {
            entry = {in, {}};
            entry.normal.*axis = -sign;
        }
    }
    return entry.share >= 0 && entry.share <= exit ? std::optional(entry) : std::nullopt;
}

std::optional<Entry> EnterSphere(Vector3 from, Vector3 way, float radius) {
    const std::optional<float> share = Reach(from, way, radius);
    return share ? std::optional(Entry{*share, (from + way * *share).Normalized()}) : std::nullopt;
}

std::optional<Entry> EnterCapsule(Vector3 from, Vector3 way, float radius, float halfHeight) {
    const Vector3 core{0, std::clamp(from.y, -halfHeight, halfHeight), 0};
    // Has to come first: a way from inside one round end could otherwise enter the other and count
    // as a hit.
    if (Distance(from, core) < radius)
        return {};
    if (const std::optional<float> share = Reach(from.Flat(), way.Flat(), radius)) {
        const Vector3 at = from + way * *share;
        if (std::abs(at.y) <= halfHeight)
            return Entry{*share, at.Flat().Normalized()};
    }
    std::optional<Entry> first;
    for (const float end : {-halfHeight, halfHeight}) {
        const std::optional<Entry> entry = EnterSphere(from - Vector3::Up * end, way, radius);
        if (entry && (!first || entry->share < first->share))
            first = entry;
    }
    return first;
}
