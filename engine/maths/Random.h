#pragma once

#include <cstdint>
#include <utility>

#include "engine/maths/Quaternion.h"

/// A stream of random numbers. The same seed gives the same numbers on every machine, so peers that draw in
/// the same order build the same world.
class Random {
public:
    explicit Random(std::uint64_t seed);

    /// From 0 to 1, both included.
    float Float();
    /// From low to high, both included.
    float Float(float low, float high);
    /// From low up to, but not including, high; low when nothing lies between.
    int Int(int low, int high);

    Vector3 InSphere();
    Vector3 OnSphere();
    Vector2 InCircle();
    Vector2 OnCircle();
    Quaternion Rotation();

    /// Any entry, each as likely as the others. An empty list throws, as reading past its end does.
    template <class List>
    auto& Pick(List& list) {
        return list.at(Int(0, static_cast<int>(list.size())));
    }

    template <class List>
    void Shuffle(List& list) {
        for (int left = static_cast<int>(list.size()); left > 1; --left)
            std::swap(list[left - 1], list[Int(0, left)]);
    }

private:
    std::uint32_t Next();

    std::uint64_t state;
};
