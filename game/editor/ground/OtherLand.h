#pragma once

#include <array>
#include <vector>

#include "engine/data/Image.h"

/// The numbers of a ground as they are on a land of another size. It stays where it is, in metres: a larger
/// land goes on as `BeyondLand` says, and a smaller one lacks what lies outside. Like the sheet it only
/// counts.
class OtherLand {
public:
    using Heights = std::vector<int>;
    using Holes = std::vector<bool>;
    using Weights = std::array<Image, 2>;

    /// From 1 to 5, as maps call them.
    OtherLand(int from, int to) : from(from), to(to) {}

    /// Hills have fewer points there, and another shape.
    bool IsCoarser() const;

    Heights Of(const Heights& before) const;
    Holes Of(const Holes& before) const;
    Weights Of(const Weights& before) const;
    /// Only of what lies on both lands, which is much faster. The rest is empty.
    Weights Shared(const Weights& before) const;

    // For a size that the land has had: what it was then, with all that has changed since. `known` is how
    // that looks on the land before.
    Heights Renewed(const Heights& then, const Heights& known, const Heights& before) const;
    Holes Renewed(const Holes& then, const Holes& known, const Holes& before) const;
    Weights Renewed(const Weights& then, const Weights& known, const Weights& before) const;

private:
    /// `beyond` gives what the land before lacks, by its pixels.
    template <class Beyond>
    Weights WithAround(const Weights& before, const Beyond& beyond) const;

    int from, to;
};
