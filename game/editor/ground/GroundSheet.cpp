/*
 * Keeps the ground as a grid of 31 by 61 points, with holes by cell and two pictures of layer
 * weights, and changes it by dabs. `Apply` sends each dab to the method for its kind; brushes find
 * their points with `Reach` and their strength with `TouchAt`. `Resize` swaps the whole sheet for
 * one of another size and keeps the old one in `others`. The methods for maps cut the grid into
 * two halves that share row 30. As all machines must get equal ground, the order of steps and the
 * rounding are part of the result.
 */
#include "game/editor/ground/GroundSheet.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/maths/Numbers.h"
#include "engine/maths/Random.h"
#include "engine/rooms/Wire.h"
#include "game/editor/ground/GroundJob.h"
#include "game/editor/ground/OtherLand.h"
#include "game/world/generator/PerlinGenerator.h"

// Some processors can multiply and add in one step, which rounds differently.
#pragma STDC FP_CONTRACT OFF

namespace {

// This is 65280, so that a height fits two bytes: the highest point has 255 in red and 0 in green.
constexpr int Highest = GroundJob::Highest;

// A height of 1000 becomes red 3 and green 232, as 3 × 256 + 232 = 1000. It reads `columns` rows
// from the start of `heights`, which may go on behind them.
Image PictureOf(std::span<const int> heights, int columns) {
    Image picture(columns, columns);
    auto height = heights.begin();
    for (int row = 0; row < columns; ++row)
        for (int column = 0; column < columns; ++column, ++height)
            picture.At(column, row) = {std::uint8_t(*height / 256), std::uint8_t(*height % 256)};
    return picture;
}

/// How strongly a brush works there: 1 in its middle and 0 at its rim.
float TouchAt(const GroundDab& dab, float radius, Vector2 place) {
    const Vector2 from = place - dab.place;
    // Squares suffice, without a root: half way to the rim the share is 0.75 and the touch 0.5625.
    // Corners of the brush's square lie beyond the rim and get 0. The radius must be above 0.
    const float share = 1 - (from.x * from.x + from.y * from.y) / (radius * radius);
    return share > 0 ? share * share : 0;
}

/// The whole numbers from `low` to `high` that lie within the brush, times `step`.
std::pair<int, int> Reach(float middle, float radius, float step, int most) {
    // With middle 0.5, radius 0.11 and a step of 1/30, the numbers go from 12 to 18. For a brush
    // wholly off the land the first exceeds the second, and the caller's loop does nothing.
    return {std::max(int(std::ceil((middle - radius) / step)), 0),
            std::min(int(std::floor((middle + radius) / step)), most)};
}

std::uint8_t Toward(std::uint8_t from, int to, float share) {
    const int way = to - from;
    // From 250 to 255 with a share of 0.05 the step rounds to 0, so the line below makes it 1.
    // With a share of at most 0.02 it stays 0, which keeps the rim still. Shares must lie between
    // 0 and 1, or the byte could overflow.
    const int step = int(std::lround(float(way) * share));
    // A soft brush would otherwise never reach the end.
    constexpr float LeastShare = 0.02f;
    return std::uint8_t(from + (step == 0 && share > LeastShare ? std::clamp(way, -1, 1) : step));
}

}  // namespace

// New ground is flat at the lowest height, without holes, and wholly of the first layer, whose
// weight is red. `isHole` has an entry for each point, though cells use only those of their first
// points.
GroundSheet::GroundSheet(int size)
    : size(size),
      heights(std::size_t(Columns * Rows)),
      isHole(std::size_t(Columns * Rows)),
      weights{Image(Across, Across, {255, 0, 0, 0}), Image(Across, Across, {255, 0, 0, 0})} {}

void GroundSheet::Apply(const GroundDab& dab) {
    using enum GroundDab::Kind;
    // In here `using enum` hides the methods named like a kind, so they are called through `this`.
    if (dab.kind == Paint)
        return this->Paint(dab);
    if (dab.kind == GroundDab::Kind::Roll)
        return this->Roll(dab.number);
    if (dab.kind == GroundDab::Kind::Resize)
        return this->Resize(dab.number);
    if (dab.kind == Cut)
        isHole[CellAt(dab.place)] = true;
    else if (dab.kind == MendAll)
        isHole.assign(isHole.size(), false);
    else if (const GroundJob* job = GroundJob::Shaping(dab.kind))
        Shape(dab, *job);
}

void GroundSheet::Shape(const GroundDab& dab, const GroundJob& job) {
    // A smaller brush could fall between the points: the middle of a cell is 0.71 cells from its
    // corners. With at least 1.2 cells it reaches them.
    constexpr float Cell = 1.0f / Cells, Least = 1.2f * Cell;
    const float radius = std::max(dab.radius, Least);
    const auto [west, east] = Reach(dab.place.x, radius, Cell, Cells);
    const auto [north, south] = Reach(dab.place.y, radius, Cell, 2 * Cells);
    // The means are taken from this copy. Otherwise points already changed by this touch would
    // flow into their neighbours, and the result would depend on the direction of the loops.
    const std::vector<int> before = heights;
    // The point itself counts too: nine points inside, six at an edge and four in a corner.
    const auto mean = [&](int column, int row) {
        int sum = 0, count = 0;
        for (int y = std::max(row - 1, 0); y <= std::min(row + 1, Rows - 1); ++y)
            for (int x = std::max(column - 1, 0); x <= std::min(column + 1, Columns - 1); ++x, ++count)
                sum += before[std::size_t(y * Columns + x)];
        return float(sum) / float(count);
    };
    for (int row = north; row <= south; ++row)
        for (int column = west; column <= east; ++column) {
            const float touch = dab.force * TouchAt(dab, radius, Vector2{float(column), float(row)} * Cell);
            const auto point = std::size_t(row * Columns + column);
            const int height = before[point];
            // `change` answers in steps for a full touch: 300 with a touch of 0.5 raises the point
            // by 150. What rounds to 0 leaves it alone.
            const float way = job.change(dab, {float(height), mean(column, row)}) * touch;
            if (const int step = int(std::lround(way)))
                heights[point] = std::clamp(height + step, 0, Highest);
        }
}

void GroundSheet::Roll(int seed) {
    Random chance(static_cast<unsigned>(seed));
    PerlinGenerator hills;
    // The order of these draws is part of the result: swapped, the same seed would give other
    // hills. Holes and weights stay as they are.
    hills.perlinOffset = {chance.Float(0, 900), chance.Float(0, 900)};
    hills.noiseScale = chance.Float(1.5f, 5);
    hills.heightScale = chance.Float(0.15f, 0.5f);
    for (int row = 0; row < Rows; ++row)
        for (int column = 0; column < Columns; ++column) {
            const float height = hills.SampleNoise(float(column) / Cells, float(row) / Cells);
            heights[std::size_t(row * Columns + column)] = std::clamp(int(height * Highest), 0, Highest);
        }
}

void GroundSheet::Paint(const GroundDab& dab) {
    constexpr float Pixel = 1.0f / Across;
    const auto [west, east] = Reach(dab.place.x, dab.radius, Pixel, Across - 1);
    const auto [north, south] = Reach(dab.place.y, dab.radius, Pixel, 2 * Across - 1);
    for (int row = north; row <= south; ++row)
        for (int column = west; column <= east; ++column) {
            const float touch = dab.force * TouchAt(dab, dab.radius,
                                                    Vector2{float(column) + 0.5f, float(row) + 0.5f} * Pixel);
            ::Pixel& pixel = weights[std::size_t(row / Across)].At(column, row % Across);
            int layer = 0;
            // The chosen layer goes toward 255 and the three others toward 0, each by the same
            // share.
            for (std::uint8_t* weight : {&pixel.r, &pixel.g, &pixel.b, &pixel.a})
                *weight = Toward(*weight, layer++ == dab.number ? 255 : 0, touch);
        }
}

bool GroundSheet::IsLike(const GroundSheet& other) const {
    return size == other.size && heights == other.heights && isHole == other.isHole &&
           std::ranges::equal(weights, other.weights, {}, &Image::Pixels, &Image::Pixels);
}

void GroundSheet::Resize(int to) {
    if (to == size)
        return;
    // Each of them learns what was done here: the next land may lack that place.
    for (auto& [number, land] : others)
        land = std::make_shared<GroundSheet>(Renewed(*land));
    // A larger one knows what lies beyond this land.
    auto known = others.lower_bound(to);
    // When no known land is as large as `to`, the largest one is the best that there is.
    if (known == others.end() && !others.empty())
        --known;
    GroundSheet there(to);
    // Going from 2 to 3 with a known 4, the 4 is brought to 3 and then renewed with the present
    // ground, so its outer parts return. With only a known 1, the new land is made from this one.
    if (known != others.end() && known->first == to)
        there = *known->second;
    else if (known != others.end() && to > size && known->first > size)
        there = Renewed(known->second->On(to));
    else
        there = On(to);
    // The copy loses its `others`, or each resize would nest all former lands once more. The land
    // of size `to` leaves the map, since it is now the present one.
    const auto before = std::make_shared<GroundSheet>(*this);
    before->others.clear();
    others.erase(to);
    others[size] = before;
    there.others = std::move(others);
    *this = std::move(there);
}

GroundSheet GroundSheet::On(int to) const {
    const OtherLand there(size, to);
    GroundSheet land(to);
    land.heights = there.Of(heights);
    land.isHole = there.Of(isHole);
    land.weights = there.Of(weights);
    return land;
}

GroundSheet GroundSheet::Renewed(const GroundSheet& then) const {
    // `back` shows how the old land would look at this size. What differs from that on the present
    // ground has been changed since, and `there` carries it over.
    const OtherLand there(size, then.size), back(then.size, size);
    GroundSheet land(then.size);
    land.heights = there.Renewed(then.heights, back.Of(then.heights), heights);
    land.isHole = there.Renewed(then.isHole, back.Of(then.isHole), isHole);
    land.weights = there.Renewed(then.weights, back.Shared(then.weights), weights);
    return land;
}

std::size_t GroundSheet::CellAt(Vector2 place) {
    // The place (0.08, 0.05) is column 2 and row 1, so the number is 1 × 31 + 2 = 33. A place on
    // the far rim falls into the last cell.
    const auto cell = [](float along, int most) { return std::clamp(int(along * Cells), 0, most); };
    return std::size_t(cell(place.y, 2 * Cells - 1) * Columns + cell(place.x, Cells - 1));
}

float GroundSheet::HeightAt(Vector2 place) const {
    const float x = std::clamp(place.x, 0.0f, 1.0f) * Cells, y = std::clamp(place.y, 0.0f, 2.0f) * Cells;
    // The last cell is the limit, so that a point beyond it always exists: at x = 1 the column is
    // 29 and `west` is 1, which takes the eastern point alone.
    const int column = std::min(int(x), Cells - 1), row = std::min(int(y), 2 * Cells - 1);
    const auto at = [&](int across, int down) {
        return float(heights[std::size_t((row + down) * Columns + column + across)]);
    };
    const float west = x - float(column), south = y - float(row);
    return Blend(Blend(at(0, 0), at(1, 0), west), Blend(at(0, 1), at(1, 1), west), south) / Highest;
}

float GroundSheet::MetresAt(Vector3 place, Vector2 limits) const {
    constexpr float CellsHigh = 10;
    const float width = 2 * limits.x;
    // The sheet starts at the largest x and z of the world, hence the subtraction. The highest
    // ground is ten cells high: with a width of 60 a cell measures 2, and the top is at 20.
    return HeightAt(Vector2{limits.x - place.x, limits.y - place.z} / width) * width / Cells * CellsHigh;
}

bool GroundSheet::IsHole(Vector2 place) const {
    return isHole[CellAt(place)];
}

// ---- As maps keep them

Image GroundSheet::Heights(Half half) const {
    // The right half starts at point 930, which is row 30, so the shared row goes into both
    // pictures.
    return PictureOf(std::span(heights).subspan(std::size_t(half * Cells * Columns)), Columns);
}

void GroundSheet::SetHeights(Half half, const Image& picture, bool isFine) {
    // The right half skips its row 0, so the seam keeps what the left one has set.
    for (int row = half; row < Columns; ++row)
        for (int column = 0; column < Columns; ++column) {
            // A picture of 31 pixels gives each point its own; the last one would come out as 31
            // and is held at 30. Of 512 pixels, column 15 reads pixel 256.
            const Pixel pixel = picture.At(std::min(picture.Width() * column / Cells, picture.Width() - 1),
                                           std::min(picture.Height() * row / Cells, picture.Height() - 1));
            heights[std::size_t((half * Cells + row) * Columns + column)] =
                std::min(pixel.r * 256 + (isFine ? pixel.g : 0), Highest);
        }
}

void GroundSheet::SetWeights(Half half, const Image& picture) {
    weights[half] = picture.Scaled(Across, Across);
}

std::vector<int> GroundSheet::Holes(Half half) const {
    std::vector<int> keys;
    for (int key = 0; key < Cells * Columns; ++key)
        if (isHole[std::size_t(half * Cells * Columns + key)])
            keys.push_back(key);
    return keys;
}

void GroundSheet::SetHoles(Half half, const std::vector<int>& keys) {
    const auto first = isHole.begin() + half * Cells * Columns;
    // Cells that aren't in the list are closed. Numbers outside of 0 to 929 are passed over, as
    // they would touch the other half or lie off the grid.
    std::fill(first, first + Cells * Columns, false);
    for (const int key : keys)
        if (key >= 0 && key < Cells * Columns)
            first[key] = true;
}

std::string GroundSheet::OtherSizes() const {
    std::string bytes;
    WireWriter writer(bytes);
    for (const auto& [number, land] : others) {
        // There is no count in front: `SetOtherSizes` reads until the bytes end, so both must keep
        // the same order of fields.
        writer.Write(number);
        for (const Half half : {Left, Right}) {
            writer.Write(land->Heights(half).ToPng());
            writer.Write(land->Weights(half).ToPng());
            writer.Write(land->Holes(half));
        }
    }
    return bytes;
}

void GroundSheet::SetOtherSizes(std::string_view bytes) {
    std::map<int, std::shared_ptr<const GroundSheet>> lands;
    WireReader reader(bytes);
    while (!reader.IsAtEnd()) {
        int number = 0;
        reader.Read(number);
        // The present size can't be among the others, so `size` has to be right before this is
        // called.
        if (number < 1 || number > 5 || number == size || lands.contains(number))
            throw BadMessage("A land can't have size " + std::to_string(number) + " there");
        const auto land = std::make_shared<GroundSheet>(number);
        for (const Half half : {Left, Right}) {
            std::string heightsPicture, weightsPicture;
            std::vector<int> holes;
            reader(heightsPicture, weightsPicture, holes);
            const auto decode = [](const std::string& picture) {
                return Image::DecodeAtMost(picture, "The ground of another size", Across);
            };
            land->SetHeights(half, decode(heightsPicture), true);
            land->SetWeights(half, decode(weightsPicture));
            land->SetHoles(half, holes);
        }
        lands[number] = land;
    }
    // Only replaced once everything has been read: a throw on the way leaves the former lands in
    // place.
    others = std::move(lands);
}
