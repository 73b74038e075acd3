#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// A set of layers, a bit for each. The names of the layers are in the content's "layers.json".
using LayerMask = std::uint32_t;

inline constexpr LayerMask AllLayers = ~LayerMask(0);
/// What rays meet unless they ask for more: all but "Ignore Raycast".
inline constexpr LayerMask LayersForRays = AllLayers & ~LayerMask(1 << 2);

inline constexpr LayerMask LayerBit(int layer) {
    return LayerMask(1) << (layer & 31);
}

/// The layers with these names or, inverted, all others. Without any name it is every layer, either way. An
/// unknown name is reported and stands for layer 31, where nothing is.
LayerMask LayersNamed(const std::vector<std::string>& names, bool inverted = false);
