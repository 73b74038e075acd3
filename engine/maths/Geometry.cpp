/*
 * Finds points on segments and curves and tests polygons seen from above. The evenly spaced points
 * come from sampling a Bezier curve and then walking along its measured length.
 */
#include "engine/maths/Geometry.h"

#include <algorithm>

#include "engine/maths/Numbers.h"

Vector3 NearestOnSegment(Vector3 start, Vector3 end, Vector3 point) {
    const Vector3 way = end - start;
    const float squared = way.LengthSquared();
    // A share beyond 0 or 1 is held by Blend, which gives the nearer end. A segment without length
    // would divide by zero, so it gives its start.
    return squared > 0 ? Blend(start, end, Dot(point - start, way) / squared) : start;
}

// Counts the edges crossed on the way toward greater x; an odd number means inside. No corners
// give false.
bool IsInPolygon(Vector3 point, std::span<const Vector3> corners) {
    bool inside = false;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vector3 a = corners[i], b = corners[i > 0 ? i - 1 : corners.size() - 1];
        // The first test also keeps the division from zero, as it fails for edges with equal z.
        if ((point.z < a.z) != (point.z < b.z) && point.x < (b.x - a.x) * (point.z - a.z) / (b.z - a.z) + a.x)
            inside = !inside;
    }
    return inside;
}

Vector3 OnBezier(Vector3 start, Vector3 bend, Vector3 end, float share) {
    const float t = Clamp01(share), left = 1 - t;
    return start * (left * left) + bend * (2 * left * t) + end * (t * t);
}

std::vector<Vector3> PointsOnParabola(Vector3 start, Vector3 middle, Vector3 end, int count) {
    const float before = Distance(start, middle), after = Distance(middle, end);
    const float share = before + after > 0 ? before / (before + after) : 0;
    // With its bend here, the curve passes the middle after that point's share of the way.
    Vector3 bend = (start + end) / 2;
    // Solves the curve's formula for the bend. At a share of 0 or 1 that would divide by zero, so
    // the bend stays halfway and the curve is straight.
    if (share > 0 && share < 1)
        bend = (middle - start * ((1 - share) * (1 - share)) - end * (share * share)) /
               (2 * share * (1 - share));

    constexpr int Pieces = 200;
    std::vector<Vector3> corners;
    std::vector<float> lengths;
    for (int i = 0; i <= Pieces; ++i) {
        corners.push_back(OnBezier(start, bend, end, static_cast<float>(i) / Pieces));
        lengths.push_back(i > 0 ? lengths.back() + Distance(corners[i - 1], corners[i]) : 0);
    }

    std::vector<Vector3> points;
    for (int i = 0; i < count; ++i) {
        const float length = lengths.back() * static_cast<float>(i) / static_cast<float>(count);
        // Kept from 1 to Pieces so that both neighbours exist, even where the lengths are all
        // zero.
        const auto next = std::clamp<std::ptrdiff_t>(
            std::ranges::upper_bound(lengths, length) - lengths.begin(), 1, Pieces);
        points.push_back(
            Blend(corners[next - 1], corners[next], InverseBlend(lengths[next - 1], lengths[next], length)));
    }
    return points;
}
