#pragma once

#include <cstddef>
#include <limits>
#include <vector>

#include "engine/objects/Component.h"

/// The component as one of its base classes or interfaces, or none if it isn't one. What a class can be cast
/// to never changes, so the way there is found once a class and then only looked up.
template <class T>
Ref<T> Cast(Component& component) {
    constexpr std::ptrdiff_t Unknown = std::numeric_limits<std::ptrdiff_t>::max(), Never = Unknown - 1;
    static thread_local std::vector<std::ptrdiff_t> ways;
    const auto number = static_cast<std::size_t>(component.Class().Number());
    if (number >= ways.size())
        ways.resize(number + 1, Unknown);
    char* const start = reinterpret_cast<char*>(&component);
    if (ways[number] == Unknown) {
        T* const found = dynamic_cast<T*>(&component);
        ways[number] = found ? reinterpret_cast<char*>(found) - start : Never;
    }
    if (ways[number] == Never || !component.Exists())
        return {};
    return Ref<T>(reinterpret_cast<T*>(start + ways[number]), component.Life());
}
