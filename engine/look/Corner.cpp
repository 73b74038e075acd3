/*
 * Makes the card's corners from a mesh and changes them for bones and blend shapes. CornersOf
 * converts the places, finds or makes normals, and packs from them the turn of the surface and the
 * outward direction. AddHolds and AddShape work on corners that CornersOf has filled. AddShape
 * adds to what is there, so another weight has to start from unchanged corners.
 */
#include "engine/look/Corner.h"

#include <geometry/SurfaceOrientation.h>
#include <math/norm.h>
#include <math/quat.h>

#include <algorithm>
#include <bit>
#include <memory>
#include <stdexcept>

#include "engine/look/CardNumbers.h"

using namespace filament::math;

namespace {

// As many as the byte in `Corner::bones` can tell apart, 0 to 255.
constexpr std::size_t MostBones = 256;

// Something without a length, such as the normal of a corner that no triangle uses, points up
// instead of being divided by 0.
float3 Direction(float3 way) {
    const float size = length(way);
    return size > 1e-12f ? way / size : float3{0, 1, 0};
}

std::vector<float3> NormalsOf(const Mesh& mesh, std::span<const float3> positions,
                              std::span<const std::uint32_t> triangles) {
    std::vector<float3> normals(positions.size(), float3(0));
    if (mesh.normals.size() == positions.size()) {
        std::ranges::transform(mesh.normals, normals.begin(), [](Vector3 n) { return Floats(ToCard(n)); });
    } else {
        // The cross product is twice as long as the triangle is large, so a triangle of 2 square
        // metres counts twice as much as one of 1. The order of the corners decides which side is
        // out, so they must already be turned for the card.
        for (std::size_t i = 0; i < triangles.size(); i += 3) {
            const std::uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
            const float3 out = cross(positions[b] - positions[a], positions[c] - positions[a]);
            for (const std::uint32_t corner : {a, b, c})
                normals[corner] += out;
        }
    }
    std::ranges::transform(normals, normals.begin(), Direction);
    return normals;
}

void AddOutwards(std::span<Corner> corners, std::span<const float3> normals) {
    std::vector<std::pair<std::uint64_t, std::uint32_t>> byPlace(corners.size());
    for (std::uint32_t i = 0; i < corners.size(); i++) {
        std::uint64_t hash = 0;
        // Adding 0 turns -0 into 0. The two are equal but differ in their bits, and would
        // otherwise put corners at one place into different groups. Places that are merely close
        // stay apart.
        for (int axis = 0; axis < 3; axis++)
            hash =
                (hash + std::bit_cast<std::uint32_t>(corners[i].position[axis] + 0.0f)) * 0x9E3779B97F4A7C15;
        byPlace[i] = {hash, i};
    }
    std::ranges::sort(byPlace);
    // After sorting, corners with the same hash are neighbours. Each round sums the normals of one
    // such group and gives all its corners the result.
    for (auto first = byPlace.begin(), end = first; first != byPlace.end(); first = end) {
        float3 sum(0);
        for (; end != byPlace.end() && end->first == first->first; ++end)
            sum += normals[end->second];
        // Fits the direction into signed bytes: (0.6, 0.8, 0) becomes 76, 101, 0.
        const float3 outward = Direction(sum) * 127.0f;
        for (auto one = first; one != end; ++one)
            corners[one->second].outward = {outward.x, outward.y, outward.z, 0};
    }
}

void AddTurns(std::span<Corner> corners, std::span<const float3> positions, std::span<const float3> normals,
              std::span<const float2> places, std::span<const std::uint32_t> triangles) {
    filament::geometry::SurfaceOrientation::Builder builder;
    builder.vertexCount(corners.size()).normals(normals.data());
    const auto differs = [&](float2 place) { return place != places[0]; };
    // Where all texture places are equal, textures have no direction, and the normals alone give
    // the turns. CornersOf hands over a single corner only in that case, so triangles that point
    // beyond it never reach the builder.
    if (std::ranges::any_of(places, differs))
        builder.uvs(places.data())
            .positions(positions.data())
            .triangleCount(triangles.size() / 3)
            .triangles(reinterpret_cast<const uint3*>(triangles.data()));
    // Writes straight into the corners, stepping from one `turn` to the next by the size of a
    // Corner.
    std::unique_ptr<filament::geometry::SurfaceOrientation>(builder.build())
        ->getQuats(&corners[0].turn, corners.size(), sizeof(Corner));
}

}  // namespace

std::vector<Corner> CornersOf(const Mesh& mesh, std::span<const std::uint32_t> triangles) {
    const std::size_t count = mesh.positions.size();
    std::vector<Corner> corners(count, Corner{});
    std::vector<float3> positions(count);
    std::vector<float2> places(count, float2(0));
    for (std::size_t i = 0; i < count; i++) {
        // Stops here, as one such position would spoil the normals and bounds made from it.
        if (!mesh.positions[i].IsFinite())
            throw std::runtime_error("Its mesh has a position that is no number.");
        if (i < mesh.texturePlaces.size())
            places[i] = {mesh.texturePlaces[i].x, mesh.texturePlaces[i].y};
        corners[i].position = positions[i] = Floats(ToCard(mesh.positions[i]));
        corners[i].texturePlace = places[i];
        corners[i].colour = packUnorm8(Floats(i < mesh.colours.size() ? mesh.colours[i] : Colour{}));
    }
    const std::vector<float3> normals = NormalsOf(mesh, positions, triangles);
    const auto isFirst = [](const auto& all) {
        return std::ranges::all_of(all, [&](auto one) { return one == all[0]; });
    };
    // Glows are made anew in every frame, and all of them face one way: then one corner tells for all.
    const std::size_t different = count > 0 && isFirst(normals) && isFirst(places) ? 1 : count;
    AddTurns(std::span(corners).first(different), positions, normals, places, triangles);
    AddOutwards(std::span(corners).first(different), normals);
    // Equal normals add up to the same direction wherever corners meet, so the outward direction
    // can be copied as well as the turn.
    for (std::size_t i = different; i < count; i++) {
        corners[i].turn = corners[0].turn;
        corners[i].outward = corners[0].outward;
    }
    return corners;
}

// Numbers the bones in the order in which they are first met. If the first corner is held by bones
// 7 and 3, the result starts with 7, 3 and that corner stores 0 and 1. Bones that hold nothing
// take no number.
std::vector<int> AddHolds(std::span<Corner> corners, std::span<const Hold> holds) {
    std::vector<int> used;
    std::vector<int> numbers;
    for (std::size_t i = 0; i < std::min(corners.size(), holds.size()); i++) {
        for (std::size_t j = 0; j < 4; j++) {
            if (holds[i].shares[j] <= 0)
                continue;
            const std::size_t bone = holds[i].bones[j];
            numbers.resize(std::max(numbers.size(), bone + 1), -1);
            if (numbers[bone] < 0) {
                numbers[bone] = int(used.size());
                used.push_back(int(bone));
            }
            // From the 257th bone on this wraps round, but then the list is emptied below.
            corners[i].bones[j] = std::uint8_t(numbers[bone]);
            corners[i].shares[j] = packUnorm16(holds[i].shares[j]);
        }
    }
    if (used.size() > MostBones)
        used.clear();  // it can still be shown at rest
    return used;
}

void AddShape(std::span<Corner> corners, const BlendShape& shape, float weight) {
    for (const BlendShape::Change& change : shape.changes) {
        Corner& corner = corners[change.place];
        corner.position += Floats(ToCard(change.position)) * weight;
        const quatf turn(unpackSnorm16(corner.turn));
        const float3 normal = turn * float3{0, 0, 1};
        const float3 changed = Direction(normal + Floats(ToCard(change.normal)) * weight);
        // The shortest turn from the old normal to the new one, put on top of the old turn. The
        // extra 0.0001 keeps it from having length 0 when the two are opposite: it then comes out
        // as no turn at all.
        const quatf turned = normalize(quatf(cross(normal, changed), 1.0001f + dot(normal, changed)) * turn);
        // The sign of the last number tells whether the texture lies mirrored.
        corner.turn = packSnorm16((turned.w < 0) == (turn.w < 0) ? turned.xyzw : -turned.xyzw);
    }
}
