/*
 * Cuts a slab with rounded corners out of a built terrain and makes meshes of its surface, its
 * sides and what crosses its edge. The constructor fixes the half extents, and with them the
 * outline that all else shares: `Has` tests a point against it, and `At` finds the land at an
 * angle and a share of the way to it. `Top` and `Sides` ask `At` for the same angles, so they meet
 * at the rim. `SawnOff` clips triangles with `Has` and closes them with walls down to the rim's
 * height.
 */
#include "game/menu/campaign/LandCut.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "game/world/terrain/TerrainGenerator.h"

namespace {

constexpr float BeyondPlayers = 20;
// Sectors go around and rings go outward. The top and the sides must use the same sectors, or gaps
// would open along the rim.
constexpr std::uint32_t Sectors = 320, Rings = 90;
/// 2 makes an ellipse, and more of it sharper corners.
constexpr float Squareness = 3;

/// A bed of rock, whose colour is that of the world's rock times this.
struct Bed {
    float from, to;
    Colour tint;
};
// From the edge at 0 down to the base at 1. Each bed has to begin exactly where the one above it
// ends.
constexpr Bed Beds[] = {
    {0, 0.1f, {0.62f, 0.6f, 0.6f}},      {0.1f, 0.32f, {1.05f, 1, 0.96f}},
    {0.32f, 0.4f, {0.5f, 0.47f, 0.47f}}, {0.4f, 0.66f, {0.82f, 0.78f, 0.76f}},
    {0.66f, 0.74f, {1, 0.95f, 0.9f}},    {0.74f, 1, {0.42f, 0.4f, 0.42f}},
};

constexpr Colour SawnRock{0.2f, 0.36f, 0.5f};

float AngleOf(std::uint32_t sector) {
    return float(sector) / float(Sectors) * 2 * std::numbers::pi_v<float>;
}

// Joins two rings into a closed strip with two triangles for each sector. Each ring must be
// `Sectors` points in a row, from the given index on.
void AddBand(Mesh& mesh, std::uint32_t upper, std::uint32_t lower) {
    for (std::uint32_t sector = 0; sector < Sectors; ++sector) {
        // The last sector, 319, joins the first again.
        const std::uint32_t next = (sector + 1) % Sectors;
        mesh.corners.insert(mesh.corners.end(), {upper + sector, upper + next, lower + sector, lower + sector,
                                                 upper + next, lower + next});
    }
}

/// A mesh that grows by points of another one's edges, each with all that is known of it there.
class Cutting {
public:
    Cutting(const Mesh& whole, const Matrix& place) : whole(whole), place(place) {}

    // With the same corner twice and a share of 0 this copies that corner.
    void Add(std::uint32_t from, std::uint32_t to, float share) {
        const auto between = [&](const auto& values) {
            return values[from] + (values[to] - values[from]) * share;
        };
        mesh.positions.push_back(place.Point(between(whole.positions)));
        // Only what the source has is filled in, so each list stays either empty or as long as the
        // positions.
        if (!whole.normals.empty())
            mesh.normals.push_back(place.Vector(between(whole.normals)).Normalized());
        if (!whole.texturePlaces.empty())
            mesh.texturePlaces.push_back(between(whole.texturePlaces));
        // Colours are not blended: the nearer end gives its own.
        if (!whole.colours.empty())
            mesh.colours.push_back(whole.colours[share < 0.5f ? from : to]);
    }

    /// Adds a wall below two of its points, which ends at two others and looks that way.
    void Close(std::array<std::uint32_t, 2> above, std::array<Vector3, 2> below, Vector3 outward) {
        // The wall gets four points of its own, because those of the surface carry other normals.
        const auto start = std::uint32_t(mesh.positions.size());
        const Vector3 first = mesh.positions[above[0]], second = mesh.positions[above[1]];
        for (const Vector3 position : {first, second, below[1], below[0]})
            mesh.positions.push_back(position);
        for (const std::uint32_t like : {above[0], above[1], above[1], above[0]}) {
            if (!mesh.normals.empty())
                mesh.normals.push_back(outward);
            if (!mesh.texturePlaces.empty())
                mesh.texturePlaces.push_back(Vector2(mesh.texturePlaces[like]));
            if (!mesh.colours.empty())
                mesh.colours.push_back(Colour(mesh.colours[like]));
        }
        // The order of the two points above is not known to run one way, so the winding is chosen
        // by which side the face looks to.
        const bool looksOut = Dot(Cross(second - first, below[1] - first), outward) > 0;
        for (const std::uint32_t corner :
             looksOut ? std::array{0u, 1u, 2u, 0u, 2u, 3u} : std::array{0u, 2u, 1u, 0u, 3u, 2u})
            mesh.corners.push_back(start + corner);
    }

    Mesh mesh;

private:
    // Both are borrowed and must outlive this object.
    const Mesh& whole;
    const Matrix& place;
};

}  // namespace

LandCut::LandCut(const TerrainGenerator& land) : land(land) {
    half = Vector2{float(land.xSize), float(land.zSize)} * (land.size / 2);
    // Small lands give up no more than half: 120 m of width leave 60 - 20 = 40 on each side, while
    // 30 m leave 7.5 instead of -5.
    half = {std::max(half.x - BeyondPlayers, half.x / 2), std::max(half.y - BeyondPlayers, half.y / 2)};
}

bool LandCut::Has(Vector2 place, float distance) const {
    // A distance shrinks both halves, and a negative one widens them; the floor of 1 keeps the
    // divisors positive. With halves of 40, the place (30, 30) sums to 0.84 and is on the land,
    // while (33, 33) sums to 1.12 and is not.
    return std::pow(std::abs(place.x) / std::max(half.x - distance, 1.0f), Squareness) +
               std::pow(std::abs(place.y) / std::max(half.y - distance, 1.0f), Squareness) <
           1;
}

Vector3 LandCut::At(float angle, float share) const {
    const Vector2 way{std::cos(angle), std::sin(angle)};
    // The outline's equation solved for the distance along this way. With halves of 40 it is 40 m
    // straight ahead and about 45 m at 45 degrees.
    const float reach = std::pow(
        std::pow(std::abs(way.x) / half.x, Squareness) + std::pow(std::abs(way.y) / half.y, Squareness),
        -1 / Squareness);
    const float column = float(land.xSize) / 2 + way.x * reach * share / land.size;
    const float row = float(land.zSize) / 2 + way.y * reach * share / land.size;
    const auto height = [&](int aside, int ahead) {
        // A row has `xSize + 1` vertices, so the last valid index is `xSize` itself. The limit
        // keeps the neighbours of a place on the far border inside the land.
        const int x = std::min(int(column) + aside, land.xSize), z = std::min(int(row) + ahead, land.zSize);
        return land.GetVertices()[std::size_t(z * (land.xSize + 1) + x)].y;
    };
    const float x = column - std::floor(column), z = row - std::floor(row);
    return {column * land.size,
            std::lerp(std::lerp(height(0, 0), height(1, 0), x), std::lerp(height(0, 1), height(1, 1), x), z),
            row * land.size};
}

Mesh LandCut::Top(float sawnAt) const {
    Mesh mesh;
    // The far corner. Dividing by it spreads the texture over the whole land, so the cut shows
    // just its own part of it.
    const Vector3 end = land.GetVertices().back();
    for (std::uint32_t ring = 0; ring < Rings; ++ring) {
        for (std::uint32_t sector = 0; sector < Sectors; ++sector) {
            // All points of ring 0 lie in the middle, and the last ring lies on the edge.
            const Vector3 place = At(AngleOf(sector), float(ring) / float(Rings - 1));
            mesh.positions.push_back(place);
            mesh.texturePlaces.push_back({place.x / end.x, place.z / end.z});
            mesh.colours.push_back(sawnAt > 0 && place.y > sawnAt ? SawnRock : Colour());
        }
        if (ring > 0)
            AddBand(mesh, (ring - 1) * Sectors, ring * Sectors);
    }
    return mesh;
}

Mesh LandCut::Sides(Vector3 base, Vector3 up) const {
    Mesh mesh;
    const auto addRing = [&](Colour tint, float depth) {
        const auto first = std::uint32_t(mesh.positions.size());
        for (std::uint32_t sector = 0; sector < Sectors; ++sector) {
            const float angle = AngleOf(sector);
            const Vector3 edge = At(angle, 1);
            // Beds are never quite level.
            const float wave = depth > 0 && depth < 1 ? 0.025f * std::sin(angle * 5 + depth * 9) : 0;
            // Lowers the edge along `up`, which must have length 1, by a share of its height above
            // the base. Depth 1 ends on the base plane. The wave is 0 at both ends, so the rim
            // fits the top and the foot stays flat.
            mesh.positions.push_back(edge - up * (Dot(edge - base, up) * (depth + wave)));
            mesh.texturePlaces.push_back({});
            mesh.colours.push_back(tint);
        }
        return first;
    };
    for (const Bed& bed : Beds) {
        // Neighbouring beds have separate rings at the same depth: the places agree, waves
        // included, but a shared point could hold only one tint.
        const std::uint32_t upper = addRing(bed.tint, bed.from);
        AddBand(mesh, upper, addRing(bed.tint, bed.to));
    }
    return mesh;
}

Mesh LandCut::SawnOff(const Mesh& whole, const Matrix& place) const {
    const Vector3 middle = Vector3{float(land.xSize), 0, float(land.zSize)} * (land.size / 2);
    const auto fromMiddle = [&](Vector3 point) { return Vector2{point.x - middle.x, point.z - middle.z}; };
    std::vector<bool> isOn;
    for (const Vector3 position : whole.positions)
        isOn.push_back(Has(fromMiddle(place.Point(position))));
    const auto shareAtEdge = [&](std::uint32_t from, std::uint32_t to) {
        // Eight halvings find the crossing to 1/256 of the side. `low` stays on the same side of
        // the outline as `from`.
        float low = 0, high = 1;
        for (int round = 0; round < 8; ++round) {
            const float share = (low + high) / 2;
            const Vector3 point =
                whole.positions[from] + (whole.positions[to] - whole.positions[from]) * share;
            (Has(fromMiddle(place.Point(point))) == isOn[from] ? low : high) = share;
        }
        return low;
    };

    Cutting cutting(whole, place);
    Mesh& mesh = cutting.mesh;
    // A miniature is seen from as far away as its coarsest level is made for.
    const std::vector<std::uint32_t>& corners =
        whole.coarser.empty() ? whole.corners : whole.coarser.back().corners;
    // Going around the triangle adds its corners on the land and the crossings between them in
    // order. One corner on the land gives 3 points, two give 4, three give 3 and none gives
    // nothing.
    for (std::size_t triangle = 0; triangle < corners.size(); triangle += 3) {
        const auto first = std::uint32_t(mesh.positions.size());
        std::vector<std::uint32_t> atEdge;
        for (std::size_t side = 0; side < 3; ++side) {
            const std::uint32_t from = corners[triangle + side], to = corners[triangle + (side + 1) % 3];
            if (isOn[from])
                cutting.Add(from, from, 0);
            if (isOn[from] == isOn[to])
                continue;
            atEdge.push_back(std::uint32_t(mesh.positions.size()));
            cutting.Add(from, to, shareAtEdge(from, to));
        }
        const auto end = std::uint32_t(mesh.positions.size());
        // A fan around the first point: 4 points make two triangles, 3 make one, and with none the
        // loop doesn't run.
        for (std::uint32_t corner = first + 2; corner < end; ++corner)
            mesh.corners.insert(mesh.corners.end(), {first, corner - 1, corner});
        if (atEdge.size() < 2)
            continue;
        // The wall goes down to the rim of the land. Where the piece already lies below it, the
        // minimum leaves a wall without height instead of one that goes up.
        const auto onLand = [&](std::uint32_t corner) {
            const Vector3 point = mesh.positions[corner];
            const Vector2 way = fromMiddle(point);
            return Vector3{point.x, std::min(point.y, At(std::atan2(way.y, way.x), 1).y), point.z};
        };
        // One direction serves for both ends, which is close enough as the triangles are small.
        const Vector2 outward = fromMiddle(mesh.positions[atEdge[0]]);
        cutting.Close({atEdge[0], atEdge[1]}, {onLand(atEdge[0]), onLand(atEdge[1])},
                      Vector3{outward.x, 0, outward.y}.Normalized());
    }
    return mesh;
}
