#include "game/menu/campaign/LandCut.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/world/terrain/TerrainGenerator.h"

namespace {

constexpr float BeyondPlayers = 20;
constexpr std::uint32_t Sectors = 320, Rings = 90;
/// 2 makes an ellipse, and more of it sharper corners.
constexpr float Squareness = 3;

/// A bed of rock, whose colour is that of the world's rock times this.
struct Bed {
    float from, to;
    Colour tint;
};
constexpr Bed Beds[] = {
    {0, 0.1f, {0.62f, 0.6f, 0.6f}},      {0.1f, 0.32f, {1.05f, 1, 0.96f}},
    {0.32f, 0.4f, {0.5f, 0.47f, 0.47f}}, {0.4f, 0.66f, {0.82f, 0.78f, 0.76f}},
    {0.66f, 0.74f, {1, 0.95f, 0.9f}},    {0.74f, 1, {0.42f, 0.4f, 0.42f}},
};

constexpr Colour SawnRock{0.2f, 0.36f, 0.5f};

float AngleOf(std::uint32_t sector) {
    return float(sector) / float(Sectors) * 2 * std::numbers::pi_v<float>;
}

void AddBand(Mesh& mesh, std::uint32_t upper, std::uint32_t lower) {
    for (std::uint32_t sector = 0; sector < Sectors; ++sector) {
        const std::uint32_t next = (sector + 1) % Sectors;
        mesh.corners.insert(mesh.corners.end(), {upper + sector, upper + next, lower + sector, lower + sector,
                                                 upper + next, lower + next});
    }
}

}  // namespace

LandCut::LandCut(const TerrainGenerator& land) : land(land) {
    half = Vector2{float(land.xSize), float(land.zSize)} * (land.size / 2);
    half = {std::max(half.x - BeyondPlayers, half.x / 2), std::max(half.y - BeyondPlayers, half.y / 2)};
}

bool LandCut::Has(Vector2 place, float distance) const {
    return std::pow(std::abs(place.x) / std::max(half.x - distance, 1.0f), Squareness) +
               std::pow(std::abs(place.y) / std::max(half.y - distance, 1.0f), Squareness) <
           1;
}

Vector3 LandCut::At(float angle, float share) const {
    const Vector2 way{std::cos(angle), std::sin(angle)};
    const float reach = std::pow(
        std::pow(std::abs(way.x) / half.x, Squareness) + std::pow(std::abs(way.y) / half.y, Squareness),
        -1 / Squareness);
    const float column = float(land.xSize) / 2 + way.x * reach * share / land.size;
    const float row = float(land.zSize) / 2 + way.y * reach * share / land.size;
    const auto height = [&](int aside, int ahead) {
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
    const Vector3 end = land.GetVertices().back();
    for (std::uint32_t ring = 0; ring < Rings; ++ring) {
        for (std::uint32_t sector = 0; sector < Sectors; ++sector) {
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
            mesh.positions.push_back(edge - up * (Dot(edge - base, up) * (depth + wave)));
            mesh.texturePlaces.push_back({});
            mesh.colours.push_back(tint);
        }
        return first;
    };
    for (const Bed& bed : Beds) {
        const std::uint32_t upper = addRing(bed.tint, bed.from);
        AddBand(mesh, upper, addRing(bed.tint, bed.to));
    }
    return mesh;
}
