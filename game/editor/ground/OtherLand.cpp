/*
 * Carries heights, holes and paint from a land of one size over to a land of another, both laid
 * middle on middle. `Of` converts everything and fills what lies outside the old land, with help
 * from BeyondLand for heights and paint. `Renewed` starts from what the other land already has,
 * `then`, and carries over just the places where `before` differs from `known`, so that its finer
 * detail survives elsewhere. Surface reads heights between corners, and Patches finds the cells
 * that lie on one another; both count from the middle.
 */
#include "game/editor/ground/OtherLand.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "game/editor/ground/BeyondLand.h"
#include "game/editor/ground/GroundJob.h"
#include "game/editor/ground/GroundSheet.h"

namespace {

// Heights lie on corners, so there is one more than cells each way. The rows are enough for a land
// that is twice as long as it is wide.
constexpr int Cells = GroundSheet::Cells, Columns = Cells + 1, Rows = 2 * Cells + 1;
constexpr int Pixels = GroundSheet::Across;

/// Of the smallest land, in metres.
constexpr float Cell = 3;

/// How wide a cell is, in those of the smallest land. All lands have the same middle.
int WidthOf(int size) {
    // Sizes go from 1 to 5. Size 4 has width 4, which makes its cells 12 metres wide; sizes 2 and
    // 3 share a width and differ in length.
    constexpr int Widths[] = {1, 2, 2, 4, 4};
    return Widths[size - 1];
}

/// Of a grid with so many cells across: those from north to south.
int Down(int size, int across) {
    // Odd sizes are twice as long as wide and even ones are square, so each size has twice the
    // area of the one before.
    return size % 2 == 1 ? 2 * across : across;
}

int DivideDown(int number, int by) {
    // C++ rounds towards zero, which would bend everything north and west of the middle. Here -3
    // by 2 gives -2 and not -1. `by` has to be positive.
    return number / by - (number % by < 0 ? 1 : 0);
}

// ---- Heights, which lie on the corners of cells

/// Those of a land at any place, which is told in cells of the smallest land from the middle.
class Surface {
public:
    Surface(const std::vector<int>& heights, int size)
        : heights(heights), width(WidthOf(size)), down(Down(size, Cells)) {}

    bool Has(int west, int south) const {
        // The edge counts as land, since corners lie on it. Doubling the left side spares halving
        // the right one.
        return std::abs(west) * 2 <= Cells * width && std::abs(south) * 2 <= down * width;
    }
    /// On a land whose cells are `wide`.
    int At(int west, int south, int wide) const {
        // From here on it counts from the north-west corner. Places outside are moved to the edge.
        const int x = std::clamp(west + Cells * width / 2, 0, Cells * width);
        const int y = std::clamp(south + down * width / 2, 0, down * width);
        // The last corner belongs to the cell before it: there `right` equals the width, and all
        // weight falls on the far corner. Without the limit, the cell would lie beyond the land.
        const int column = std::min(x / width, Cells - 1), row = std::min(y / width, down - 1);
        const int right = x - column * width, below = y - row * width;
        const auto at = [&](int across, int under) {
            return heights[std::size_t((row + under) * Columns + column + across)];
        };
        // Weighs the four corners by nearness, in whole numbers, so the sum is too large by the
        // width squared.
        const int sum = (at(0, 0) * (width - right) + at(1, 0) * right) * (width - below) +
                        (at(0, 1) * (width - right) + at(1, 1) * right) * below;
        // Heights are told relative to the width of a cell, so they change with it. A flat 10 on
        // width 1 becomes 10 / (1 * 2) = 5 on width 2; from width 2 to 1 it is 40 / (2 * 1) = 20.
        return DivideDown(sum, width * wide);
    }

private:
    const std::vector<int>& heights;
    int width, down;
};

template <class Height>
std::vector<int> HeightsOn(int size, const Height& height) {
    // Fills all rows, also for square lands, so the list has the same length for each size. It
    // asks row by row and once for each corner, which the heights' Renewed relies on.
    const int width = WidthOf(size), down = Down(size, Cells);
    std::vector<int> heights;
    for (int row = 0; row < Rows; ++row)
        for (int column = 0; column < Columns; ++column)
            heights.push_back(std::clamp(height((column - Cells / 2) * width, (row - down / 2) * width), 0,
                                         GroundJob::Highest));
    return heights;
}

// ---- What lies on cells

/// Those cells of one land that lie where a cell of another is.
class Patches {
public:
    Patches(int from, int to, int across)
        : before(WidthOf(from)),
          now(WidthOf(to)),
          across(across),
          downBefore(Down(from, across)),
          downNow(Down(to, across)) {}

    /// Calls it with column, row, and whether that is on the land.
    template <class Use>
    void Below(int column, int row, const Use& use) const {
        // Old cells along one side of a new one: 2 from width 1 to 2. If the new cells are
        // smaller, each lies in a single old one.
        const int count = std::max(now / before, 1);
        // With 8 cells across, from width 1 to 2, column 5 begins at (5 - 4) * 2 + 4 = 6 and
        // covers 6 and 7. From width 2 to 1, column 5 lies in 4 and column 3 in 3; rounding
        // towards zero would put column 3 into 4 as well.
        const int x = DivideDown((column - across / 2) * now, before) + across / 2;
        const int y = DivideDown((row - downNow / 2) * now, before) + downBefore / 2;
        for (int under = y; under < y + count; ++under)
            for (int beside = x; beside < x + count; ++beside)
                use(beside, under, beside >= 0 && beside < across && under >= 0 && under < downBefore);
    }

private:
    int before, now, across, downBefore, downNow;
};

const Pixel& At(const OtherLand::Weights& weights, int column, int row) {
    // The rows run on through two images, the north half and then the south half.
    return weights[std::size_t(row / Pixels)].At(column, row % Pixels);
}

/// Of a map's paint: `pixel` gives each by column and row.
template <class Give>
OtherLand::Weights WeightsBy(const Give& pixel) {
    OtherLand::Weights weights{Image(Pixels, Pixels), Image(Pixels, Pixels)};
    // Asks for both halves whatever the size, so `pixel` must have an answer for rows below a
    // square land.
    for (int row = 0; row < 2 * Pixels; ++row)
        for (int column = 0; column < Pixels; ++column)
            weights[std::size_t(row / Pixels)].At(column, row % Pixels) = pixel(column, row);
    return weights;
}

}  // namespace

bool OtherLand::IsCoarser() const {
    // Not the same as larger: from size 2 to 3 the land grows while its cells keep their width.
    return WidthOf(to) > WidthOf(from);
}

OtherLand::Heights OtherLand::Of(const Heights& before) const {
    const Surface surface(before, from);
    const int width = WidthOf(from), down = Down(from, Cells);
    constexpr float CellsHigh = 10;
    // Gets just the rows that the old land really has. The third value is steps of height per
    // metre, with the full height at ten cells: 30 metres for width 1, 120 for width 4.
    const BeyondLand::Hills beyond(Columns, {before.begin(), before.begin() + (down + 1) * Columns},
                                   GroundJob::Highest / (CellsHigh * Cell * float(width)),
                                   Cell * float(width));
    return HeightsOn(to, [&](int west, int south) {
        // Only a larger land has such places, and its cells have no corner within those of this one.
        return surface.Has(west, south)
                   ? surface.At(west, south, WidthOf(to))
                   : beyond.At(west / width + Cells / 2, south / width + down / 2) * width / WidthOf(to);
    });
}

OtherLand::Heights OtherLand::Renewed(const Heights& then, const Heights& known,
                                      const Heights& before) const {
    // A peak that was cut off there has not been lowered.
    const int most = GroundJob::Highest * WidthOf(to) / WidthOf(from);
    Heights changes;
    // May be negative where ground was lowered, which is why Surface has to round down.
    for (std::size_t point = 0; point < before.size(); ++point)
        changes.push_back(std::min(before[point], most) - std::min(known[point], most));
    const Surface surface(changes, from);
    // Walks along with HeightsOn, one step for each corner it asks for. Another order there would
    // add changes to the wrong corners.
    auto old = then.begin();
    return HeightsOn(to, [&](int west, int south) {
        return *old++ + (surface.Has(west, south) ? surface.At(west, south, WidthOf(to)) : 0);
    });
}

OtherLand::Holes OtherLand::Of(const Holes& before) const {
    const Patches patches(from, to, Cells);
    Holes holes(before.size());
    for (int row = 0; row < Down(to, Cells); ++row)
        for (int column = 0; column < Cells; ++column)
            patches.Below(column, row, [&](int x, int y, bool isOnLand) {
                // One hole among the old cells is enough to open the whole new cell. What lies
                // outside the old land gets none. Rows are as long as those of the corners, hence
                // Columns in the index.
                if (isOnLand && before[std::size_t(y * Columns + x)])
                    holes[std::size_t(row * Columns + column)] = true;
            });
    return holes;
}

OtherLand::Holes OtherLand::Renewed(const Holes& then, const Holes& known, const Holes& before) const {
    const Patches patches(from, to, Cells);
    const Holes now = Of(before);
    Holes holes = then;
    for (int row = 0; row < Down(to, Cells); ++row)
        for (int column = 0; column < Cells; ++column)
            patches.Below(column, row, [&](int x, int y, bool isOnLand) {
                const auto cell = std::size_t(row * Columns + column);
                // Takes the newly converted cell rather than the one change: if one of two holes
                // below it was closed, it stays open because of the other.
                if (isOnLand && before[std::size_t(y * Columns + x)] != known[std::size_t(y * Columns + x)])
                    holes[cell] = now[cell];
            });
    return holes;
}

OtherLand::Weights OtherLand::Of(const Weights& before) const {
    std::vector<Pixel> pixels = before[0].Pixels();
    // A square land has no south half, and its second image must not be taken for ground that
    // BeyondLand continues.
    if (Down(from, Pixels) > Pixels)
        pixels.insert(pixels.end(), before[1].Pixels().begin(), before[1].Pixels().end());
    const BeyondLand::Paint beyond(pixels, Pixels, Cell * float(Cells * WidthOf(from)) / Pixels);
    return WithAround(before, [&](int column, int row) { return beyond.At(column, row); });
}

// Leaves the outside blank, which is enough for Renewed: it uses these pixels just where old land
// lies below.
OtherLand::Weights OtherLand::Shared(const Weights& before) const {
    return WithAround(before, [](int, int) { return Pixel(); });
}

template <class Beyond>
OtherLand::Weights OtherLand::WithAround(const Weights& before, const Beyond& beyond) const {
    const Patches patches(from, to, Pixels);
    return WeightsBy([&](int column, int row) {
        // Sums need more than the 8 bits of a channel: four pixels of 255 make 1020.
        int red = 0, green = 0, blue = 0, alpha = 0, count = 0;
        std::optional<Pixel> outside;
        patches.Below(column, row, [&](int x, int y, bool isOnLand) {
            if (!isOnLand) {
                // All of them are.
                if (!outside)
                    outside = beyond(x, y);
                return;
            }
            const Pixel& pixel = At(before, x, y);
            red += pixel.r, green += pixel.g, blue += pixel.b, alpha += pixel.a, ++count;
        });
        if (outside)
            return *outside;
        // The mean, rounded down: 10, 20, 30 and 41 give 25. `count` is at least 1 here, as a
        // pixel with nothing on the land has returned above.
        return Pixel{std::uint8_t(red / count), std::uint8_t(green / count), std::uint8_t(blue / count),
                     std::uint8_t(alpha / count)};
    });
}

OtherLand::Weights OtherLand::Renewed(const Weights& then, const Weights& known,
                                      const Weights& before) const {
    const Patches patches(from, to, Pixels);
    const Weights now = Shared(before);
    return WeightsBy([&](int column, int row) {
        // Some lands have no south half.
        if (row >= Down(to, Pixels))
            return At(then, column, row);
        // One changed pixel below is enough to take the new mean. Otherwise the paint in `then`
        // stays, which may be finer than what could be converted.
        bool isNew = false;
        patches.Below(column, row, [&](int x, int y, bool isOnLand) {
            isNew = isNew || (isOnLand && At(before, x, y) != At(known, x, y));
        });
        return At(isNew ? now : then, column, row);
    });
}
