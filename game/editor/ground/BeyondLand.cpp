/*
 * Works out heights and paint for places outside a map's grid, so that the land goes on without a
 * visible edge. Sums made once per grid give the mean of any rectangle in four lookups. Hills and
 * Paint take the mean around the nearest edge cell, over a square that widens with the distance,
 * and add noise that is zero at the edge and fades in. Nothing is kept between calls, so places
 * can be asked for in any order.
 */
#include "game/editor/ground/BeyondLand.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Noise.h"
#include "engine/maths/Numbers.h"

// Some processors can multiply and add in one step, which rounds differently.
#pragma STDC FP_CONTRACT OFF

namespace BeyondLand {

namespace {

/// From 0 to 1, mostly near the middle: large shapes with smaller ones in them. Places are in metres.
float Shapes(float x, float y, float across) {
    // The two shares add up to 1, so the sum stays in the range of the noise.
    constexpr float OfSmall = 0.3f, HowSmall = 0.37f;
    return (1 - OfSmall) * Noise(x / across, y / across) +
           OfSmall * Noise(x / (across * HowSmall), y / (across * HowSmall));
}

}  // namespace

// Each entry holds the sum of all numbers above and to the left of it. The extra first row and
// column stay 0, so rectangles at the edge need no special case. The numbers lie row by row, and
// `columns` must not be 0.
Means::Means(int columns, const std::vector<int>& numbers)
    : columns(columns), rows(int(numbers.size()) / columns), sums(std::size_t((columns + 1) * (rows + 1))) {
    const int across = columns + 1;
    for (int row = 0; row < rows; ++row)
        for (int column = 0, sum = 0; column < columns; ++column) {
            sum += numbers[std::size_t(row * columns + column)];
            sums[std::size_t((row + 1) * across + column + 1)] =
                sums[std::size_t(row * across + column + 1)] + sum;
        }
}

int Means::Around(int column, int row, int reach) const {
    column = std::clamp(column, 0, columns - 1);
    row = std::clamp(row, 0, rows - 1);
    // East and south are one past the last cell. In 10 columns, column 12 with a reach of 3
    // becomes column 9 and covers 6 to 9.
    const int west = std::max(column - reach, 0), east = std::min(column + reach + 1, columns);
    const int north = std::max(row - reach, 0), south = std::min(row + reach + 1, rows);
    const auto until = [&](int x, int y) { return sums[std::size_t(y * (columns + 1) + x)]; };
    // The north-west corner is taken off twice, so it is added once.
    const int sum = until(east, south) - until(west, south) - until(east, north) + until(west, north);
    return sum / ((east - west) * (south - north));
}

int Means::DistanceTo(int column, int row) const {
    // In 10 columns, column 12 is 3 away and column -2 is 2 away; inside it is 0. The larger of
    // both directions counts.
    return std::max({-column, column - columns + 1, -row, row - rows + 1, 0});
}

Hills::Hills(int columns, const std::vector<int>& heights, float metre, float step)
    : means(columns, heights), step(step) {
    // So that whoever raises one hill on a plain has no hills around it.
    constexpr float HighestRelief = 4;
    // This reach covers the whole grid, so it is the mean of all heights.
    const int usual = means.Around(0, 0, int(heights.size()));
    std::int64_t sum = 0;
    for (const int height : heights)
        sum += std::abs(height - usual);
    // The mean distance from the usual height: 0, 0, 0 and 8 have the mean 2 and a relief of 12 /
    // 4 = 3.
    relief = std::min(float(sum / std::int64_t(heights.size())), HighestRelief * metre);
}

int Hills::At(int column, int row) const {
    constexpr float Across = 42, FadesWithin = 30, Steep = 5;
    const int distance = means.DistanceTo(column, row);
    const float share = std::min(float(distance) * step / FadesWithin, 1.0f);
    const float shape = Shapes(float(column) * step, float(row) * step, Across) - 0.5f;
    // The shape lies within half of 1 to both sides, so hills rise or fall by at most 2.5 times
    // the relief.
    return means.Around(column, row, distance) + int(shape * Steep * relief * share);
}

Paint::Paint(const std::vector<Pixel>& pixels, int columns, float step) : step(step) {
    for (const auto layer : {&Pixel::r, &Pixel::g, &Pixel::b, &Pixel::a}) {
        std::vector<int> weights;
        for (const Pixel& pixel : pixels)
            weights.push_back(pixel.*layer);
        layers.emplace_back(columns, weights);
    }
}

Pixel Paint::At(int column, int row) const {
    constexpr float Across = 18, FadesWithin = 12, ApartInNoise = 1000;
    const int distance = layers[0].DistanceTo(column, row);
    const float share = std::min(float(distance) * step / FadesWithin, 1.0f);
    std::array<float, 4> weights{};
    float sum = 0;
    for (std::size_t layer = 0; layer < weights.size(); ++layer) {
        const int mean = layers[layer].Around(column, row, distance);
        // A layer that is missing around here stays missing, whatever the noise says.
        if (mean == 0)
            continue;
        // A mixture everywhere would be dull: each layer has patches of its own, and as much ground as
        // before.
        const float shape =
            2 * Shapes(float(column) * step + float(layer) * ApartInNoise, float(row) * step, Across);
        // The eighth power makes patches stand out: a shape of 1.2 weighs about 4.3, one of 0.8
        // only 0.17.
        const float squared = shape * shape, patches = squared * squared * squared * squared;
        weights[layer] = float(mean) * Blend(1, patches, share);
        sum += weights[layer];
    }
    const auto part = [&](std::size_t layer) {
        // Scales the layers to about 255 together and rounds: weights of 100 and 300 become 64 and
        // 191. Without any paint all are 0.
        return std::uint8_t(sum > 0 ? weights[layer] * 255 / sum + 0.5f : 0);
    };
    return {part(0), part(1), part(2), part(3)};
}

}  // namespace BeyondLand
