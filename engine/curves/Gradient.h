#pragma once

#include <vector>

#include "engine/maths/Colour.h"

template <class T>
class ClassOf;

struct ColourKey {
    float time = 0;
    Colour colour;

    static void Describe(ClassOf<ColourKey>& it);
};

struct CoverKey {
    float time = 0;
    float cover = 1;

    static void Describe(ClassOf<CoverKey>& it);
};

/// A run of colours over times from 0 to 1, as drawn in content. How much they cover has keys of its own, so
/// that a glow can fade while it changes colour.
struct Gradient {
    /// Both in the order of their times. Before the first and after the last everything stays as it is there.
    std::vector<ColourKey> colours;
    std::vector<CoverKey> covers;

    static void Describe(ClassOf<Gradient>& it);

    /// White where there are no colours, and fully covering where there are no covers.
    Colour At(float time) const;
};
