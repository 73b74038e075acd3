#include "engine/panels/DistanceField.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

#include "engine/maths/Numbers.h"

namespace {

/// Squared distances are counted in this part of a pixel, so that the processor takes eight at once.
constexpr int Parts = 256;

/// Squared distances to the nearest pixel with a part of what is looked for, as far as `reach`. So wide is
/// the margin too, and above and below it is as much room; all of it holds the same at first.
class Squares {
public:
    using Square = std::int16_t;

    Squares(int width, int height, int reach, Square margin)
        : width(width), reach(reach), values(std::size_t(width * (height + 2 * reach)), margin) {}

    Square* Row(int y) { return &values[std::size_t((y + reach) * width)]; }

    /// Along the columns, then along the rows: together that is the way to any pixel.
    void Spread() {
        Spread(width);
        // What comes over from the neighbouring rows is their margin, which lowers nothing.
        Spread(1);
    }

private:
    void Spread(int step) {
        const std::vector<Square> from = values;
        const std::size_t room = std::size_t(reach * width), count = values.size() - 2 * room;
        for (int way = 1; way <= reach; ++way)
            Lower(&values[room], &from[room - std::size_t(way * step)], &from[room + std::size_t(way * step)],
                  count, Square(way * way * Parts));
    }

    /// Without the promise that nothing overlaps, the compiler takes one at a time.
    static void Lower(Square* __restrict values, const Square* before, const Square* after, std::size_t count,
                      Square by) {
        for (std::size_t i = 0; i < count; ++i) {
            const Square nearest = before[i] < after[i] ? before[i] : after[i];
            const auto next = Square(nearest + by);
            values[i] = next < values[i] ? next : values[i];
        }
    }

    int width, reach;
    std::vector<Square> values;
};

/// In pixels. Signs have thousands of them.
float RootOf(Squares::Square square) {
    static const std::vector<float> roots = [] {
        std::vector<float> all;
        for (int i = 0; i <= std::numeric_limits<Squares::Square>::max(); ++i)
            all.push_back(std::sqrt(float(i) / Parts));
        return all;
    }();
    return roots[std::size_t(square)];
}

}  // namespace

Coverage ToDistances(const Coverage& shape, int reach) {
    Coverage field{
        shape.width + 2 * reach, shape.height + 2 * reach, {}, shape.left - reach, shape.bottom - reach};
    const auto far = Squares::Square(reach * reach * Parts);
    Squares toInside(field.width, field.height, reach, far), toOutside(field.width, field.height, reach, 0);
    for (int y = 0; y < shape.height; ++y) {
        Squares::Square* const inside = toInside.Row(y + reach) + reach;
        Squares::Square* const outside = toOutside.Row(y + reach) + reach;
        for (int x = 0; x < shape.width; ++x) {
            // A pixel that is partly covered tells how far the outline is from its middle.
            const int covered = shape.At(x, y), fromHalf = 2 * covered - 255;
            const auto square = Squares::Square(fromHalf * fromHalf * Parts / (4 * 255 * 255));
            inside[x] = covered == 0 ? far : fromHalf < 0 ? square : Squares::Square(0);
            outside[x] = covered == 255 ? far : fromHalf > 0 ? square : Squares::Square(0);
        }
    }
    toInside.Spread();
    toOutside.Spread();

    field.pixels.resize(std::size_t(field.width * field.height));
    for (int y = 0; y < field.height; ++y) {
        const Squares::Square* const inside = toInside.Row(y);
        const Squares::Square* const outside = toOutside.Row(y);
        std::uint8_t* const pixels = &field.pixels[std::size_t(y * field.width)];
        for (int x = 0; x < field.width; ++x) {
            // One of both is none everywhere.
            const float depth = RootOf(outside[x]) - RootOf(inside[x]);
            pixels[x] = std::uint8_t(Clamp01(0.5f + depth / float(2 * reach)) * 255 + 0.5f);
        }
    }
    return field;
}
