#pragma once

#include <math/vec2.h>
#include <math/vec3.h>
#include <math/vec4.h>

#include <span>
#include <vector>

#include "engine/models/Mesh.h"

/// A place of a mesh as the graphics card gets it, in the card's space.
struct Corner {
    filament::math::float3 position;
    filament::math::short4 turn;  // of the surface: its normal and the direction of its textures
    filament::math::float2 texturePlace;
    filament::math::ubyte4 colour;
    filament::math::byte4 outward;  // the same for all that meet at an edge, so that outlines have no gaps
    filament::math::ubyte4 bones;
    filament::math::ushort4 shares;
};

/// `triangles` are those of all levels, turned as the card wants them. Normals and texture places that the
/// mesh lacks are made up. No bones are filled in.
std::vector<Corner> CornersOf(const Mesh& mesh, std::span<const std::uint32_t> triangles);
/// Returns the bones of the rig that hold any corner; the corners count those.
std::vector<int> AddHolds(std::span<Corner> corners, std::span<const Hold> holds);
void AddShape(std::span<Corner> corners, const BlendShape& shape, float weight);
