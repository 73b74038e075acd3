#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/data/Image.h"
#include "engine/maths/Vector.h"

/// The graphics card's space has x on the left. This takes places and directions there, and back.
inline Vector3 ToCard(Vector3 ours) {
    return {-ours.x, ours.y, ours.z};
}

/// Hands data over to the renderer's own thread, which frees it once the card has it.
template <class Descriptor, class Value, class... Format>
Descriptor Upload(std::vector<Value> data, Format... format) {
    auto* kept = new std::vector<Value>(std::move(data));
    const auto free = [](void*, std::size_t, void* kept) { delete static_cast<std::vector<Value>*>(kept); };
    return Descriptor(kept->data(), kept->size() * sizeof(Value), format..., free, kept);
}

/// The same for a picture, which others may keep.
template <class Descriptor, class... Format>
Descriptor Upload(std::shared_ptr<const Image> picture, Format... format) {
    auto* kept = new std::shared_ptr<const Image>(std::move(picture));
    const auto free = [](void*, std::size_t, void* kept) {
        delete static_cast<std::shared_ptr<const Image>*>(kept);
    };
    const std::vector<Pixel>& pixels = (*kept)->Pixels();
    return Descriptor(pixels.data(), pixels.size() * sizeof(Pixel), format..., free, kept);
}
