/*
 * Turns a mesh with all its levels into the lists that the card takes, together with the bounds
 * used to tell what is seen. The triangles of all levels go into one list, in which each level has
 * a range for each paint. They are sorted first, since tiles and corners are made from them, and
 * bones are filled into the corners before Measure reads them. A mesh that does not fit together
 * ends in an exception.
 */
#include "engine/look/CardMesh.h"

#include <algorithm>
#include <stdexcept>

#include "engine/look/CardNumbers.h"
#include "engine/look/Tiles.h"

using filament::math::float3;

namespace {

/// Smaller ones cost less than more draws.
constexpr std::size_t FewestCornersInTiles = 3 * 2000;
/// To its side, in metres.
constexpr float SmallestLand = 25;

// Starts inside out, so that the first place sets both ends. One that got no place still has its
// low above its high, which Measure looks for.
struct Extent {
    float3 low{INFINITY}, high{-INFINITY};

    void Add(float3 place, float margin) {
        low = min(low, place - margin);
        high = max(high, place + margin);
    }
};

}  // namespace

// Without parts, the whole level becomes one part with paint 0. The level only points to the
// corners, so the mesh must outlive it. The sum is made in the wider type so that it cannot wrap
// round.
MeshLevel::MeshLevel(std::span<const std::uint32_t> corners, const std::vector<Mesh::Part>& given)
    : corners(corners), parts(given) {
    if (parts.empty())
        parts.push_back({0, 0, std::uint32_t(corners.size())});
    for (const Mesh::Part& part : parts)
        if (part.count % 3 != 0 || std::size_t(part.first) + part.count > corners.size())
            throw std::runtime_error("Its mesh has triangles that are incomplete.");
}

std::vector<MeshLevel> MeshLevel::AllOf(const Mesh& mesh) {
    std::vector<MeshLevel> levels{{mesh.corners, mesh.parts}};
    for (const Mesh::Level& level : mesh.coarser)
        levels.emplace_back(level.corners, level.parts);
    return levels;
}

// Gathers all parts with this paint, and returns nothing when the level has none.
std::vector<std::uint32_t> MeshLevel::CornersOf(int paint) const {
    std::vector<std::uint32_t> found;
    for (const Mesh::Part& part : parts)
        if (part.paint == paint)
            found.insert(found.end(), corners.begin() + part.first,
                         corners.begin() + part.first + part.count);
    return found;
}

CardMesh::CardMesh(const Mesh& mesh, bool isPlain) {
    SortTriangles(mesh);
    if (isPlain)
        AddTiles(mesh);
    corners = CornersOf(mesh, triangles);
    Measure(mesh, AddHolds(corners, mesh.holds));
}

void CardMesh::SortTriangles(const Mesh& mesh) {
    const std::vector<MeshLevel> all = MeshLevel::AllOf(mesh);
    // Paints are collected from all levels before any range is made. Range 1 then means the same
    // paint in each level, with a count of 0 where a level lacks it.
    for (const MeshLevel& level : all)
        for (const Mesh::Part& part : level.parts)
            if (std::ranges::find(paints, part.paint) == paints.end())
                paints.push_back(part.paint);

    for (const MeshLevel& level : all) {
        std::vector<Range>& ranges = levels.emplace_back();
        for (const int paint : paints) {
            const std::vector<std::uint32_t> given = level.CornersOf(paint);
            ranges.push_back({std::uint32_t(triangles.size()), std::uint32_t(given.size())});
            for (std::size_t i = 0; i < given.size(); i += 3)  // seen in a mirror they turn the other way
                triangles.insert(triangles.end(), {given[i], given[i + 2], given[i + 1]});
        }
    }
    // Emptiness is asked first, because an empty list has no maximum.
    if (triangles.empty() || std::ranges::max(triangles) >= mesh.positions.size())
        throw std::runtime_error("Its mesh has no triangles, or one with a corner that does not exist.");
}

void CardMesh::AddTiles(const Mesh& mesh) {
    if (levels.size() > 1 || paints.size() > 1 || triangles.size() < FewestCornersInTiles)
        return;
    const auto boxOf = [&](std::span<const std::uint32_t> some) {
        Extent extent;
        for (const std::uint32_t number : some)
            extent.Add(Floats(ToCard(mesh.positions[number])), 0);
        return filament::Box().set(extent.low, extent.high);
    };
    // Half extents: 25 m to the side means that the mesh must be more than 50 m wide or deep.
    // Height does not count.
    const float3 whole = boxOf(triangles).halfExtent;
    if (!(std::max(whole.x, whole.z) > SmallestLand))
        return;
    std::uint32_t first = 0;
    // Tiles lie one after the other in the list: counts of 300 and 450 corners start at 0 and 300.
    for (const std::uint32_t count : CutIntoTiles(triangles, mesh.positions)) {
        tiles.push_back({{first, count}, boxOf(std::span(triangles).subspan(first, count))});
        first += count;
    }
}

void CardMesh::Measure(const Mesh& mesh, std::span<const int> usedBones) {
    std::vector<float> margins(corners.size());
    // Adds up how far all shapes can move a corner, so that the bounds hold for all of them at
    // once with weights up to 1. Changes of 0.2 and 0.3 m give a margin of 0.5 m. A change for a
    // corner that does not exist throws.
    for (const BlendShape& shape : mesh.shapes)
        for (const BlendShape::Change& change : shape.changes)
            margins.at(change.place) += change.position.Length();

    Extent whole;
    std::vector<Extent> held(usedBones.size());
    for (std::size_t i = 0; i < corners.size(); i++) {
        whole.Add(corners[i].position, margins[i]);
        // The numbers in the corners count `usedBones`, as AddHolds left them, not the bones of
        // the rig. That list is empty when there are too many bones, and then there is nothing to
        // fill.
        for (std::size_t j = 0; j < 4 && !held.empty(); j++)
            if (corners[i].shares[j] > 0)
                held[corners[i].bones[j]].Add(corners[i].position, margins[i]);
    }
    box.set(whole.low, whole.high);
    for (std::size_t i = 0; i < held.size(); i++) {
        // A very small share is rounded to 0 when packed, so a used bone may have gathered no
        // corner. It then takes the bounds of the whole mesh.
        const Extent& extent = held[i].low.x <= held[i].high.x ? held[i] : whole;
        const float3 centre = (extent.low + extent.high) / 2;
        bones.push_back({usedBones[i], ToCard({centre.x, centre.y, centre.z}), length(extent.high - centre)});
    }
}
