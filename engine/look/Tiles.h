#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/maths/Vector.h"

/// Orders the triangles of a wide mesh so that neighbours follow each other, and returns how many corners
/// each piece has that can be drawn by itself.
///
/// A processor that draws works out shared corners anew for every few hundred triangles, and those of land
/// behind the viewer as well, unless they are in a piece that it can leave out.
std::vector<std::uint32_t> CutIntoTiles(std::span<std::uint32_t> corners, std::span<const Vector3> positions);
