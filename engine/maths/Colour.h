#pragma once

#include <optional>
#include <string_view>

/// Red, green, blue and cover, each from 0 to 1; lights and glows may go above.
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    /// From "#RRGGBB", "#RRGGBBAA" or a name that texts use; none when it is no colour.
    static std::optional<Colour> Read(std::string_view text);

    bool operator==(const Colour&) const = default;
    /// One colour seen through, or lit by, the other.
    Colour operator*(Colour other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
    /// As screens and pictures store it, from an amount of light.
    Colour ToGamma() const;
};

/// Between a (0) and b (1); the share is kept within 0 and 1.
Colour Blend(Colour a, Colour b, float share);
