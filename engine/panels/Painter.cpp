/*
 * Turns shapes, signs and glows into triangles of a PanelMesh. The drawing methods build polygons
 * around the element's own middle and hand them to Add, which moves them onto the canvas, fades
 * them by the ground's alpha, cuts them at its limit and splits them into triangles. The ground
 * therefore has to be set before anything is drawn. Limit narrows it for what follows, and Catch
 * copies from it into the targets for pointers. The order of calls is the order from back to
 * front.
 */
#include "engine/panels/Painter.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/panels/Control.h"
#include "engine/panels/Scroll.h"

namespace {

/// Distances are known this far to both sides of an edge, in units: enough to smooth it from afar.
constexpr float EdgeReach = 4;

// Positive when b points to the left of a, which is what makes a counter-clockwise shape's inside
// positive.
float Cross(Vector2 a, Vector2 b) {
    return a.x * b.y - a.y * b.x;
}

/// For an edge from a to b, counter-clockwise around a shape: how far inside a point is.
float DepthOf(Vector2 point, Vector2 a, Vector2 b) {
    const Vector2 edge = b - a;
    // The cross product is the distance times the edge's length. For an edge from (0, 0) to (10,
    // 0) and the point (3, 2) it is 20, and 20 / 10 = 2. The lower bound keeps an edge without
    // length from dividing by zero.
    return Cross(edge, point - a) / std::max(edge.Length(), 1e-6f);
}

/// The corners moved outward, so that all edges move by this distance.
std::vector<Vector2> Widened(std::span<const Vector2> corners, float by) {
    std::vector<Vector2> wide;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const auto outward = [&](std::size_t from) {
            const Vector2 edge = corners[(from + 1) % corners.size()] - corners[from];
            // The edge turned clockwise by a quarter: a bottom edge, which runs to the right, gets
            // (0, -1).
            return Vector2{edge.y, -edge.x} / std::max(edge.Length(), 1e-6f);
        };
        const Vector2 before = outward((i + corners.size() - 1) % corners.size()), after = outward(i);
        // At the lower left corner of a rectangle the directions are (-1, 0) and (0, -1), their
        // product is 0, and a distance of 4 moves the corner by (-4, -4). Sharper corners have to
        // move farther; the bound of 0.1 keeps a needle's tip from flying off.
        const float fit = std::max(1 + before.x * after.x + before.y * after.y, 0.1f);
        wide.push_back(corners[i] + (before + after) * (by / fit));
    }
    return wide;
}

/// Half of the smallest width that the shape has across one of its edges.
float HalfWidth(std::span<const Vector2> corners) {
    // The farthest corner from an edge gives the width across it, and the smallest of these
    // counts. A rectangle of 100 x 50 yields 25.
    float width = 1e9f;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        float depth = 0;
        for (const Vector2 corner : corners)
            depth = std::max(depth, DepthOf(corner, corners[i], corners[(i + 1) % corners.size()]));
        width = std::min(width, depth);
    }
    return width / 2;
}

// Carries every value of a corner to the point of a cut, so that smoothing, picture and colour go
// on unbroken up to the new edge.
PanelMesh::Corner Blend(const PanelMesh::Corner& a, const PanelMesh::Corner& b, float share) {
    return {Blend(a.place, b.place, share), a.atlas + (b.atlas - a.atlas) * share,
            a.picture + (b.picture - a.picture) * share, Blend(a.colour, b.colour, share)};
}

}  // namespace

Vector2 Painter::Target::Middle() const {
    const Vector2 inside = area.Middle();
    const Vector3 point = place.Point({inside.x, inside.y, 0});
    return {point.x, point.y};
}

void Painter::Shape(std::span<const Vector2> corners, const Fill& fill) {
    // A shape narrower than twice the reach gets less, or its inner corners would pass each other.
    // One 6 wide gets 3.
    const float reach = std::min(EdgeReach, HalfWidth(corners));
    if (reach <= 0)
        return;
    const auto [low, high] = std::ranges::minmax(corners, {}, &Vector2::y);
    const Vector2 pictureSize = fill.picturePlace.Size();
    const auto corner = [&](Vector2 point, float distance) {
        const Vector2 inPicture = fill.picture ? point - fill.picturePlace.low : Vector2();
        return PanelMesh::Corner{
            {point.x, point.y, 0},
            Atlas::Distance(distance),
            {inPicture.x / std::max(pictureSize.x, 1e-6f), inPicture.y / std::max(pictureSize.y, 1e-6f)},
            Blend(fill.low, fill.top, InverseBlend(low.y, high.y, point.y))};
    };
    // The true edge lies halfway between these two outlines. The distance runs from 0 on the outer
    // to 1 on the inner one and is thus one half on the edge itself.
    const std::vector<Vector2> inner = Widened(corners, -reach), outer = Widened(corners, reach);
    std::vector<Corner> middle;
    for (const Vector2 point : inner)
        middle.push_back(corner(point, 1));
    // The inside is one polygon of full distance; the loop then lays a band of four corners along
    // each edge.
    Add(middle, fill.picture);
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const std::size_t next = (i + 1) % corners.size();
        const Corner edge[] = {corner(outer[i], 0), corner(outer[next], 0), middle[next], middle[i]};
        Add(edge, fill.picture);
    }
}

void Painter::Rectangle(const Area& area, const Fill& fill) {
    Shape(PlateCorners(area, 0), fill);
}

void Painter::Plate(const Area& area, float cut, const Fill& fill) {
    Shape(PlateCorners(area, cut), fill);
}

std::vector<Vector2> Painter::PlateCorners(const Area& area, float cut) {
    const auto [low, high] = area;
    // Held to half of either side and not below 0: a cut of 20 on a plate of 40 x 10 becomes 5.
    const float most = std::max(std::min({cut, (high.x - low.x) / 2, (high.y - low.y) / 2}), 0.0f);
    // Six corners would fall together in pairs here and leave edges without length.
    if (most == 0)
        return {low, {high.x, low.y}, high, {low.x, high.y}};
    return {{low.x + most, low.y},   {high.x, low.y}, {high.x, high.y - most},
            {high.x - most, high.y}, {low.x, high.y}, {low.x, low.y + most}};
}

void Painter::Arc(Vector2 middle, float radius, float line, float from, float to, Colour colour) {
    constexpr float StepsPerTurn = 64;
    // A quarter turn takes 16 steps. Where the end is not beyond the start there are no steps, and
    // nothing is drawn.
    const int steps = static_cast<int>(std::ceil((to - from) * StepsPerTurn));
    const float reach = std::min(EdgeReach, line / 2);
    const auto corner = [&](float turn, float across, float distance) {
        const float angle = turn * 2 * Pi;
        // Sine for x and cosine for y put turn 0 at the top and let it go clockwise.
        const Vector2 point = middle + Vector2{std::sin(angle), std::cos(angle)} * (radius + across);
        return PanelMesh::Corner{{point.x, point.y, 0}, Atlas::Distance(distance), {}, colour};
    };
    // Four radii bound three bands: a soft one, the full line and a soft one again. With a line of
    // 6 the reach is 3, the offsets are -6, 0, 0 and 6, and the full band has no width left.
    const struct {
        float across, distance;
    } rims[] = {{-line / 2 - reach, 0}, {-line / 2 + reach, 1}, {line / 2 - reach, 1}, {line / 2 + reach, 0}};
    for (int i = 0; i < steps; ++i) {
        const float start = from + (to - from) * static_cast<float>(i) / static_cast<float>(steps);
        const float end = from + (to - from) * static_cast<float>(i + 1) / static_cast<float>(steps);
        for (int rim = 0; rim < 3; ++rim) {
            const Corner part[] = {corner(start, rims[rim].across, rims[rim].distance),
                                   corner(end, rims[rim].across, rims[rim].distance),
                                   corner(end, rims[rim + 1].across, rims[rim + 1].distance),
                                   corner(start, rims[rim + 1].across, rims[rim + 1].distance)};
            Add(part, {});
        }
    }
}

void Painter::Glow(const Area& area, Colour colour) {
    constexpr int Rays = 20, Rings = 4;
    const Vector2 middle = area.Middle(), half = area.Size() * 0.5f;
    const auto corner = [&](int ray, int ring) {
        const float angle = static_cast<float>(ray) / Rays * 2 * Pi, share = static_cast<float>(ring) / Rings;
        Colour faded = colour;
        // Over the rings the alpha falls as 1, 0.5625, 0.25, 0.0625 and 0, fast at first and
        // gently at the rim. The distance stays 1, so no edge shows between the rings.
        faded.a *= (1 - share) * (1 - share);
        return PanelMesh::Corner{
            {middle.x + std::sin(angle) * half.x * share, middle.y + std::cos(angle) * half.y * share, 0},
            Atlas::Distance(1),
            {},
            faded};
    };
    for (int ray = 0; ray < Rays; ++ray)
        for (int ring = 0; ring < Rings; ++ring) {
            const Corner part[] = {corner(ray, ring), corner(ray, ring + 1), corner(ray + 1, ring + 1),
                                   corner(ray + 1, ring)};
            Add(part, {});
        }
}

void Painter::Draw(const Sign& sign, Vector2 origin, float size, Colour colour) {
    const auto corner = [&](float x, float y, float u, float v) {
        return PanelMesh::Corner{{origin.x + x * size, origin.y + y * size, 0}, {u, v}, {}, colour};
    };
    const auto& [place, texture] = sign;
    if (place.low == place.high)
        return;
    const Corner square[] = {corner(place.low.x, place.low.y, texture.low.x, texture.low.y),
                             corner(place.high.x, place.low.y, texture.high.x, texture.low.y),
                             corner(place.high.x, place.high.y, texture.high.x, texture.high.y),
                             corner(place.low.x, place.high.y, texture.low.x, texture.high.y)};
    Add(square, {});
}

void Painter::Icon(const std::string& name, Vector2 origin, float size, Colour colour) {
    if (!name.empty())
        Draw(atlas.Find(name), origin, size, colour);
}

// A point on an edge has depth 0 and counts as within. Without corners the loop finds no
// objection.
bool Painter::IsWithin(Vector2 point, std::span<const Vector2> corners) {
    for (std::size_t i = 0; i < corners.size(); ++i)
        if (DepthOf(point, corners[i], corners[(i + 1) % corners.size()]) < 0)
            return false;
    return true;
}

void Painter::Catch(const Area& area) {
    // A control and its plate are one.
    const bool isKnown = ground.control && !targets.empty() && targets.back().control == ground.control &&
                         targets.back().area == area;
    // The limit is copied, so that the target keeps the one that held when it was drawn.
    if (ground.takesInput && ground.alpha > 0 && !isKnown)
        targets.push_back({ground.control, ground.scroll, ground.place, area, ground.limit});
}

void Painter::Limit(std::span<const Vector2> corners) {
    // Limits are kept in canvas units, since elements with other places are cut by them later.
    std::vector<Vector2> limit;
    for (const Vector2 corner : corners) {
        const Vector3 place = ground.place.Point({corner.x, corner.y, 0});
        limit.push_back({place.x, place.y});
    }
    if (ground.limit.empty()) {
        ground.limit = std::move(limit);
        return;
    }
    // What lies within both: the new shape cut by each edge of the old one.
    const std::vector<Vector2>& old = ground.limit;
    // After each round the rest lies inside one more of the old edges. Both shapes are without
    // dents, and so is what remains.
    for (std::size_t i = 0; i < old.size(); ++i) {
        std::vector<Vector2> kept;
        for (std::size_t k = 0; k < limit.size(); ++k) {
            const Vector2 a = limit[k], b = limit[(k + 1) % limit.size()];
            const float from = DepthOf(a, old[i], old[(i + 1) % old.size()]);
            const float to = DepthOf(b, old[i], old[(i + 1) % old.size()]);
            if (from >= 0)
                kept.push_back(a);
            // The line crosses the edge between these corners. With depths 3 and -1 the crossing
            // is at 3 / 4 of the way.
            if ((from >= 0) != (to >= 0))
                kept.push_back(a + (b - a) * (from / (from - to)));
        }
        limit = std::move(kept);
    }
    // An empty limit means no limit, so a shape with nothing in common would let everything
    // through. The alpha of 0 stops Add and Catch instead.
    if (limit.empty())
        ground.alpha = 0;
    ground.limit = std::move(limit);
}

void Painter::Add(std::span<const Corner> corners, const std::shared_ptr<const Image>& picture) {
    if (ground.alpha <= 0)
        return;
    shape.assign(corners.begin(), corners.end());
    for (Corner& corner : shape) {
        corner.place = ground.place.Point(corner.place);
        corner.colour.a *= ground.alpha;
    }
    // Cut after the corners were moved, as both now are on the canvas.
    for (std::size_t i = 0; i < ground.limit.size() && !shape.empty(); ++i)
        Cut(ground.limit[i], ground.limit[(i + 1) % ground.limit.size()]);
    if (shape.size() < 3)
        return;

    // Neighbouring shapes with the same picture, or both with none, share a part. A change starts
    // a new one, which keeps the order from back to front.
    if (mesh.parts.empty() || (picture && mesh.parts.back().picture != picture) ||
        (!picture && mesh.parts.back().picture))
        mesh.parts.push_back({picture, static_cast<std::uint32_t>(mesh.triangles.size()), 0});
    const auto first = static_cast<std::uint32_t>(mesh.corners.size());
    mesh.corners.insert(mesh.corners.end(), shape.begin(), shape.end());
    // A fan around the first corner: four corners that start at 10 give the triangles 10, 11, 12
    // and 10, 12, 13. It needs a shape without dents.
    for (std::uint32_t i = 2; i < shape.size(); ++i)
        mesh.triangles.insert(mesh.triangles.end(), {first, first + i - 1, first + i});
    mesh.parts.back().count = static_cast<std::uint32_t>(mesh.triangles.size()) - mesh.parts.back().first;
}

/// Leaves what lies to the left of an edge.
void Painter::Cut(Vector2 start, Vector2 end) {
    const auto depth = [&](const Corner& corner) {
        return DepthOf({corner.place.x, corner.place.y}, start, end);
    };
    // Emptied but not freed; the swap at the end makes the result the shape and keeps the old
    // memory for the next cut.
    rest.clear();
    for (std::size_t k = 0; k < shape.size(); ++k) {
        const Corner &a = shape[k], &b = shape[(k + 1) % shape.size()];
        const float from = depth(a), to = depth(b);
        if (from >= 0)
            rest.push_back(a);
        if ((from >= 0) != (to >= 0))
            rest.push_back(Blend(a, b, from / (from - to)));
    }
    shape.swap(rest);
}
