#pragma once

#include <array>
#include <vector>

#include "engine/data/Image.h"

/// What lies around a land that has become larger: at its edge as there, and farther out as the land is on
/// the whole, with hills and patches of its own. Flat land goes on flat. Like the sheet it only counts.
namespace BeyondLand {

/// Means over squares of a grid.
class Means {
public:
    /// Row by row. Their sum must be an `int`.
    Means(int columns, const std::vector<int>& numbers);

    /// Of all that the grid has within so many steps of the nearest place on it.
    int Around(int column, int row, int reach) const;
    /// Steps from the grid to there.
    int DistanceTo(int column, int row) const;

private:
    int columns, rows;
    /// Of all numbers above and left of a place.
    std::vector<int> sums;
};

class Hills {
public:
    /// `metre` is how high one is in those numbers, and `step` how many lie between two of them.
    Hills(int columns, const std::vector<int>& heights, float metre, float step);

    int At(int column, int row) const;

private:
    Means means;
    float step;
    /// How much the land goes up and down.
    float relief;
};

class Paint {
public:
    Paint(const std::vector<Pixel>& pixels, int columns, float step);

    Pixel At(int column, int row) const;

private:
    std::vector<Means> layers;
    float step;
};

}  // namespace BeyondLand
