#include "engine/maths/Random.h"

#include <bit>

// Some processors can multiply and add in one step, which rounds differently.
#pragma STDC FP_CONTRACT OFF

Random::Random(std::uint64_t seed) : state(seed) {
    // Seeds that differ little would otherwise begin with similar numbers.
    Next();
    state += seed;
    Next();
}

std::uint32_t Random::Next() {
    const std::uint64_t old = state;
    state = old * 6364136223846793005u + 1442695040888963407u;
    // The low bits of the state hardly vary; its best bits decide how the others are turned.
    const auto mixed = static_cast<std::uint32_t>((old ^ (old >> 18)) >> 27);
    return std::rotr(mixed, static_cast<int>(old >> 59));
}

float Random::Float() {
    constexpr std::uint32_t highest = (1 << 24) - 1;
    return static_cast<float>(Next() >> 8) / static_cast<float>(highest);
}

float Random::Float(float low, float high) {
    return static_cast<float>(low + (static_cast<double>(high) - low) * Float());
}

int Random::Int(int low, int high) {
    if (high <= low)
        return low;
    const std::uint32_t count = static_cast<std::uint32_t>(high) - static_cast<std::uint32_t>(low);
    // The draws do not divide evenly by the count; those left over would favour some numbers.
    const std::uint32_t leftOver = -count % count;
    std::uint32_t draw = Next();
    while (draw < leftOver)
        draw = Next();
    return static_cast<int>(static_cast<std::uint32_t>(low) + draw % count);
}

// Points are drawn from a box until one fits: sines and cosines differ between machines.

Vector3 Random::InSphere() {
    while (true) {
        const float x = Float(-1, 1), y = Float(-1, 1), z = Float(-1, 1);
        if (x * x + y * y + z * z <= 1)
            return {x, y, z};
    }
}

Vector3 Random::OnSphere() {
    while (true) {
        const Vector3 point = InSphere();
        // Near the centre the direction is coarse.
        if (const float length = std::sqrt(point.x * point.x + point.y * point.y + point.z * point.z);
            length > 0.01f)
            return {point.x / length, point.y / length, point.z / length};
    }
}

Vector2 Random::InCircle() {
    while (true) {
        const float x = Float(-1, 1), y = Float(-1, 1);
        if (x * x + y * y <= 1)
            return {x, y};
    }
}

Vector2 Random::OnCircle() {
    while (true) {
        const Vector2 point = InCircle();
        if (const float length = std::sqrt(point.x * point.x + point.y * point.y); length > 0.01f)
            return {point.x / length, point.y / length};
    }
}

Quaternion Random::Rotation() {
    while (true) {
        const float x = Float(-1, 1), y = Float(-1, 1), z = Float(-1, 1), w = Float(-1, 1);
        const float length = std::sqrt(x * x + y * y + z * z + w * w);
        if (length > 0.01f && length <= 1)
            return {x / length, y / length, z / length, w / length};
    }
}
