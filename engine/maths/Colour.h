#pragma once

/// Red, green, blue and cover, each from 0 to 1; lights and glows may go above.
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    bool operator==(const Colour&) const = default;
};
