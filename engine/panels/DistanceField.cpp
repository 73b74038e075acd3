#include "engine/panels/DistanceField.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"

namespace {

/// Squared distances to the nearest pixel with a part of what is looked for, as far as `reach`.
class Squares {
public:
    Squares(int width, int height, int reach)
        : width(width),
          height(height),
          reach(reach),
          far(static_cast<float>(reach * reach)),
          values(static_cast<std::size_t>(width * height), far) {}

    float& At(int x, int y) { return values[static_cast<std::size_t>(y * width + x)]; }

    /// Along the columns, then along the rows: together that is the way to any pixel.
    void Spread() {
        std::vector<float> nearest = values;
        for (int y = 0; y < height; ++y)
            for (int from = std::max(y - reach, 0); from <= std::min(y + reach, height - 1); ++from)
                Lower(&nearest[RowStart(y)], &values[RowStart(from)], width, y - from);
        values = nearest;
        for (int y = 0; y < height; ++y)
            for (int way = -reach; way <= reach; ++way)
                Lower(&nearest[RowStart(y) + static_cast<std::size_t>(std::max(way, 0))],
                      &values[RowStart(y) + static_cast<std::size_t>(std::max(-way, 0))],
                      width - std::abs(way), way);
        values = std::move(nearest);
    }

private:
    std::size_t RowStart(int y) const { return static_cast<std::size_t>(y * width); }

    static void Lower(float* values, const float* from, int count, int way) {
        const auto square = static_cast<float>(way * way);
        for (int i = 0; i < count; ++i)
            values[i] = std::min(values[i], from[i] + square);
    }

    int width, height, reach;
    float far;
    std::vector<float> values;
};

}  // namespace

Coverage ToDistances(const Coverage& shape, int reach) {
    Coverage field{
        shape.width + 2 * reach, shape.height + 2 * reach, {}, shape.left - reach, shape.bottom - reach};
    // A pixel that is partly covered tells how far the outline is from its middle.
    Squares toInside(field.width, field.height, reach), toOutside(field.width, field.height, reach);
    for (int y = 0; y < field.height; ++y)
        for (int x = 0; x < field.width; ++x) {
            const bool isMargin =
                x < reach || y < reach || x >= reach + shape.width || y >= reach + shape.height;
            const float covered = isMargin ? 0 : static_cast<float>(shape.At(x - reach, y - reach)) / 255;
            if (covered > 0)
                toInside.At(x, y) = covered < 0.5f ? (0.5f - covered) * (0.5f - covered) : 0;
            if (covered < 1)
                toOutside.At(x, y) = covered > 0.5f ? (covered - 0.5f) * (covered - 0.5f) : 0;
        }
    toInside.Spread();
    toOutside.Spread();

    for (int y = 0; y < field.height; ++y)
        for (int x = 0; x < field.width; ++x) {
            const float depth = std::sqrt(toOutside.At(x, y)) - std::sqrt(toInside.At(x, y));
            const float share = 0.5f + depth / static_cast<float>(reach) / 2;
            field.pixels.push_back(static_cast<std::uint8_t>(Clamp01(share) * 255 + 0.5f));
        }
    return field;
}
