/*
 * Finds the first triangle that a ray meets, through a tree of boxes kept in one array. A node
 * with a count is a leaf and names a run of triangles; one with count 0 names the first of its two
 * parts, which lie side by side. Split builds this from the top and sorts the triangles into runs,
 * while Bent keeps the order and renews just the boxes. One Meet follows a single ray and the
 * other takes many parallel ones in groups to MeetTogether. Distances are shares of the way, and
 * triangles seen from behind are passed over.
 */
#include "engine/physics/TriangleTree.h"

#include <array>
#include <cmath>
#include <limits>
#include <ranges>

namespace {

constexpr std::uint32_t MostInLeaf = 4;
/// The tree halves its triangles, so it is never deeper than their number has bits.
constexpr std::size_t MostWaiting = 64;
/// So many parallel ways go down the tree together.
constexpr std::size_t MostTogether = 32;
/// Neighbours overlap by this share, so that no ray slips through between them.
constexpr float Seam = 1e-5f;

// Greater than any limit, so it also sorts behind every real share.
constexpr float Never = std::numeric_limits<float>::infinity();

/// One over each part; instead of endless, very much.
Vector3 Inverted(Vector3 way) {
    // With an endless value, a start exactly on the side of a box would give zero times infinity,
    // which is no number and would spoil the comparisons in Enter.
    const auto invert = [](float part) {
        return std::abs(part) < 1e-30f ? std::copysign(1e30f, part) : 1 / part;
    };
    return {invert(way.x), invert(way.y), invert(way.z)};
}

/// The share of the way at which it enters the bounds, or never.
float Enter(const Bounds& bounds, Vector3 from, Vector3 inverted, float limit) {
    // The way crosses each pair of sides at these shares: from x = 0 with a way of 8, a box from 2
    // to 4 gives 0.25 and 0.5.
    const Vector3 a = (bounds.low - from).Scaled(inverted), b = (bounds.high - from).Scaled(inverted);
    // It is inside once it has entered all three pairs and not yet left one. The zero makes a
    // start within the box count as entered at once.
    const float in = std::max({std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z), 0.0f});
    const float out = std::min({std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z), limit});
    // Equal counts too, or a flat box around level triangles would never be met.
    return in <= out ? in : Never;
}

}  // namespace

TriangleTree::Triangle::Triangle(std::span<const Vector3> positions, std::span<const std::uint32_t> corners,
                                 int number)
    : number(number) {
    // One corner and two edges are what the tests need. The number remembers the place in the
    // mesh, since Split reorders the triangles.
    const std::uint32_t* const at = &corners[static_cast<std::size_t>(number) * 3];
    corner = positions[at[0]];
    toSecond = positions[at[1]] - corner;
    toThird = positions[at[2]] - corner;
}

Bounds TriangleTree::Triangle::Space() const {
    const Vector3 second = corner + toSecond, third = corner + toThird;
    return Bounds{corner, corner}.Joined({second, second}).Joined({third, third});
}

TriangleTree::TriangleTree(std::span<const Vector3> positions, std::span<const std::uint32_t> corners) {
    for (int number = 0; number < std::ssize(corners) / 3; ++number)
        triangles.emplace_back(positions, corners, number);
    // Split halves five or more, so leaves below the root hold at least two triangles. The nodes,
    // twice the leaves less one, thus fit in this.
    nodes.reserve(triangles.size());
    // The root exists even without triangles but then leads nowhere, which is why both searches
    // ask for triangles.empty() first.
    nodes.emplace_back();
    Split(0, 0, static_cast<std::uint32_t>(triangles.size()));
}

TriangleTree TriangleTree::Bent(std::span<const Vector3> positions,
                                std::span<const std::uint32_t> corners) const {
    // Expects the corners the tree was built from. The old grouping stays correct however far the
    // points move; boxes may merely overlap more, which makes searches slower.
    TriangleTree bent = *this;
    for (Triangle& triangle : bent.triangles)
        triangle = Triangle(positions, corners, triangle.number);
    // Parts come behind the whole.
    for (Node& node : std::views::reverse(bent.nodes)) {
        if (node.count == 0) {
            node.bounds = bent.nodes[node.first].bounds.Joined(bent.nodes[node.first + 1].bounds);
            continue;
        }
        node.bounds = bent.triangles[node.first].Space();
        for (std::uint32_t i = 1; i < node.count; ++i)
            node.bounds = node.bounds.Joined(bent.triangles[node.first + i].Space());
    }
    return bent;
}

void TriangleTree::Split(std::size_t node, std::uint32_t first, std::uint32_t count) {
    const auto begin = triangles.begin() + first, end = begin + count;
    if (begin == end)
        return;
    const auto middle = [](const Triangle& one) { return one.corner + (one.toSecond + one.toThird) / 3; };
    Bounds whole = begin->Space(), middles{middle(*begin), middle(*begin)};
    for (auto at = begin; at != end; ++at) {
        whole = whole.Joined(at->Space());
        middles = middles.Joined({middle(*at), middle(*at)});
    }
    // Written as a leaf at first; if the count is too large, the lines below turn it into an inner
    // node.
    nodes[node] = {whole, first, count};
    if (count <= MostInLeaf)
        return;
    // The spread of the middles decides, not that of the whole, so that one long triangle doesn't
    // choose the axis.
    const Vector3 size = middles.Size();
    const auto axis = size.x >= size.y && size.x >= size.z ? &Vector3::x
                      : size.y >= size.z                   ? &Vector3::y
                                                           : &Vector3::z;
    // Halving by count ends even when all middles coincide: 10 triangles become 5 and 5, and each
    // 5 becomes leaves of 2 and 3.
    const std::uint32_t half = count / 2;
    std::nth_element(begin, begin + half, end,
                     [&](const Triangle& a, const Triangle& b) { return middle(a).*axis < middle(b).*axis; });
    // Growing may move the array, so nodes are reached by index and not by a kept reference. New
    // parts get higher indices than their whole, on which Bent relies.
    const std::size_t parts = nodes.size();
    nodes.resize(parts + 2);
    nodes[node].first = static_cast<std::uint32_t>(parts);
    nodes[node].count = 0;
    Split(parts, first, half);
    Split(parts + 1, first + half, count - half);
}

std::optional<TriangleTree::Met> TriangleTree::Meet(Vector3 from, Vector3 way, float limit) const {
    std::optional<Met> met;
    const Vector3 inverted = Inverted(way);
    struct Waiting {
        std::uint32_t node;
        float share;
    };
    // Taking an inner node off adds at most two, so the pile grows by no more than one for each
    // level.
    std::array<Waiting, MostWaiting> waiting;
    std::size_t count = 0;
    if (const float share = Enter(nodes[0].bounds, from, inverted, limit);
        share != Never && !triangles.empty())
        waiting[count++] = {0, share};
    while (count > 0) {
        const Waiting now = waiting[--count];
        // A hit found since this node was put aside may have lowered the limit.
        if (now.share > limit)
            continue;
        const Node& node = nodes[now.node];
        if (node.count == 0) {
            // The nearer part goes on the pile last and so is searched first. A hit there lowers
            // the limit and often spares the farther part.
            Waiting near{node.first, Enter(nodes[node.first].bounds, from, inverted, limit)};
            Waiting far{node.first + 1, Enter(nodes[node.first + 1].bounds, from, inverted, limit)};
            if (far.share < near.share)
                std::swap(near, far);
            if (far.share != Never)
                waiting[count++] = far;
            if (near.share != Never)
                waiting[count++] = near;
            continue;
        }
        for (std::uint32_t i = node.first; i < node.first + node.count; ++i) {
            const Triangle& triangle = triangles[i];
            const Vector3 across = Cross(way, triangle.toThird);
            const float facing = Dot(triangle.toSecond, across);  // above zero when seen from the front
            // Zero means that the way runs along the plane. Written this way round, the test also
            // drops a value that is no number.
            if (!(facing > 0))
                continue;
            const Vector3 start = from - triangle.corner, side = Cross(start, triangle.toSecond);
            // Both are shares along the edges times facing, which saves a division for triangles
            // that are missed. The slack grows with facing to match.
            const float second = Dot(start, across), third = Dot(way, side), slack = facing * Seam;
            if (second < -slack || third < -slack || second + third > facing + slack)
                continue;
            // With edges (1, 0, 0) and (0, 1, 0) at the origin, a start of (0.25, 0.25, 1) and a
            // way of (0, 0, -2), facing is 2, second and third are 0.5 and share is 0.5, halfway
            // along.
            const float share = Dot(triangle.toThird, side) / facing;
            if (share < 0 || share > limit)
                continue;
            // From here on only what is as near or nearer counts.
            limit = share;
            met = {share, triangle.number};
        }
    }
    return met;
}

void TriangleTree::Meet(std::span<const Vector3> from, Vector3 way, std::span<Met> met) const {
    // 70 starts go down as 32, 32 and 6. Each met brings the limit of its way in its share, so met
    // must be as long as from.
    for (std::size_t first = 0; first < from.size(); first += MostTogether) {
        const std::size_t count = std::min(MostTogether, from.size() - first);
        MeetTogether(from.subspan(first, count), way, met.subspan(first, count));
    }
}

void TriangleTree::MeetTogether(std::span<const Vector3> from, Vector3 way, std::span<Met> met) const {
    // Side by side in memory too, so that the compiler can work on several at once.
    std::array<float, MostTogether> x{}, y{}, z{}, shares;
    std::array<int, MostTogether> numbers;
    shares.fill(-1);  // where there is no way
    numbers.fill(-1);
    Bounds starts{from.front(), from.front()};
    for (std::size_t i = 0; i < from.size(); ++i) {
        starts = starts.Joined({from[i], from[i]});
        x[i] = from[i].x;
        y[i] = from[i].y;
        z[i] = from[i].z;
        shares[i] = met[i].share;
    }

    // All starts lie within spread of middle. So instead of testing each, a box is widened by
    // spread and tested once from the middle: starts at x = 0 and 4 turn a box from 5 to 6 into
    // one from 3 to 8.
    const Vector3 middle = starts.Centre(), spread = starts.Size() / 2, inverted = Inverted(way);
    std::array<std::uint32_t, MostWaiting> waiting;
    std::size_t count = 0;
    if (!triangles.empty())
        waiting[count++] = 0;
    while (count > 0) {
        const Node& node = nodes[waiting[--count]];
        // This may let in boxes that no single way meets, which costs time but adds no hits. The
        // limit is 1, so nothing past the end of the way is looked for.
        if (Enter({node.bounds.low - spread, node.bounds.high + spread}, middle, inverted, 1) == Never)
            continue;
        if (node.count == 0) {
            waiting[count++] = node.first;
            waiting[count++] = node.first + 1;
            continue;
        }
        for (const Triangle& triangle : std::span(triangles).subspan(node.first, node.count)) {
            const Vector3 across = Cross(way, triangle.toThird);
            const float facing = Dot(triangle.toSecond, across);
            if (!(facing > 0))
                continue;
            // The same products as in the single Meet, turned round so that the start stands
            // alone. What depends on the triangle and the way is then worked out once for the
            // group.
            const Vector3 along = Cross(triangle.toSecond, way),
                          out = Cross(triangle.toSecond, triangle.toThird) / facing;
            const float slack = facing * Seam;
            // Runs over all places, filled or not, for a fixed length. Unused ones hold the share
            // -1, which no share from zero up can undercut.
            for (std::size_t i = 0; i < MostTogether; ++i) {
                const Vector3 start = Vector3{x[i], y[i], z[i]} - triangle.corner;
                const float second = Dot(start, across), third = Dot(start, along), share = Dot(start, out);
                // Single & signs evaluate all tests without branches, which lets the loop work on
                // several starts at once.
                const bool isMet = (second >= -slack) & (third >= -slack) &
                                   (second + third <= facing + slack) & (share >= 0) & (share <= shares[i]);
                shares[i] = isMet ? share : shares[i];
                numbers[i] = isMet ? triangle.number : numbers[i];
            }
        }
    }
    // Ways that met nothing keep the entry they came with.
    for (std::size_t i = 0; i < from.size(); ++i)
        if (numbers[i] >= 0)
            met[i] = {shares[i], numbers[i]};
}
