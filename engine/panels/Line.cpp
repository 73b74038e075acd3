/*
 * Works out sizes and places for children in a row, a column or a grid. `Wanted` tells how much
 * room they need, and `Place` gives each its area within a given room. Rows and columns add up
 * lengths with margins, hand what is left to growing children with `Grow`, and let `PackingOf`
 * turn the remainder into a start and a gap. The grid has `ForCells` walk its cells for both.
 */
#include "engine/panels/Line.h"

#include <algorithm>
#include <numeric>

namespace {

/// What the gaps and all children together take.
float SumOf(const std::vector<float>& lengths, float gap) {
    // An empty list has no gaps; `size() - 1` would wrap round to a huge number.
    const float gaps = lengths.empty() ? 0 : gap * static_cast<float>(lengths.size() - 1);
    return std::accumulate(lengths.begin(), lengths.end(), gaps);
}

/// Gives what is left to those that grow, in shares. Their lengths so far are the least that they need.
void Grow(std::span<Box* const> boxes, std::vector<float>& lengths, float gap, float room) {
    std::vector<bool> grows;
    for (const Box* box : boxes)
        grows.push_back(box->grow > 0);
    // Room 100 without gaps, two equal growers that need 70 and 10: each share is 50, so the first
    // drops out with its 70. In the next round `left` is 30, and the second gets it. Each repeat
    // takes out at least one, so the loop ends.
    for (bool isFair = false; !isFair;) {
        float shares = 0, left = room - SumOf(lengths, gap);
        for (std::size_t i = 0; i < boxes.size(); ++i)
            if (grows[i]) {
                shares += boxes[i]->grow;
                left += lengths[i];
            }
        if (shares == 0)
            return;
        // Whoever needs more than its share keeps that, and the others share the rest.
        isFair = true;
        for (std::size_t i = 0; i < boxes.size(); ++i)
            if (grows[i] && lengths[i] > left * boxes[i]->grow / shares)
                grows[i] = isFair = false;
        for (std::size_t i = 0; i < boxes.size() && isFair; ++i)
            if (grows[i])
                lengths[i] = left * boxes[i]->grow / shares;
    }
}

struct Packing {
    float start, gap;
};

/// From the first side on; 1 packs them there, 2 in the middle, 3 at the far side and 0 spreads them out.
Packing PackingOf(int pack, const std::vector<float>& lengths, float gap, float room) {
    const float left = room - SumOf(lengths, gap);
    // Three lengths of 20 with gap 10 in a room of 100 leave 20, so each gap becomes 20. A single
    // child, or children that overflow, start at the first side.
    if (pack == 0 && lengths.size() > 1 && left > 0)
        return {0, gap + left / static_cast<float>(lengths.size() - 1)};
    return {pack == 2 ? left / 2 : pack == 3 ? left : 0, gap};
}

}  // namespace

void Row::Describe(ClassOf<Row>& it) {
    it.Field("gap", &Row::gap);
    it.Field("pack", &Row::pack);
}

std::vector<float> Row::Widths(std::span<Box* const> boxes, float width) const {
    std::vector<float> widths;
    float yielding = 0;
    for (const Box* box : boxes) {
        // In a limited row, growing children start at 0 and get their width from `Grow`; without a
        // limit there is nothing to share, so they ask for what they want.
        widths.push_back(
            box->grow > 0 && width < Box::Unlimited ? 0 : box->Wanted(Box::Unlimited).x + 2 * box->margin.x);
        if (box->Size().x == 0)
            yielding += widths.back();
    }
    // Too much for the row: those without a fixed width give way, and their texts break.
    const float excess = SumOf(widths, gap) - width;
    // Widths 80 (fixed) and 60 in a row of 120 without gaps: the excess is 20, so the second
    // shrinks by a third to 40. If that can't be enough, the yielding ones stop at 0 and the fixed
    // ones stick out.
    if (excess > 0 && yielding > 0)
        for (std::size_t i = 0; i < boxes.size(); ++i)
            if (boxes[i]->Size().x == 0)
                widths[i] *= std::max(1 - excess / yielding, 0.0f);
    if (width < Box::Unlimited)
        Grow(boxes, widths, gap, width);
    return widths;
}

Vector2 Row::Wanted(std::span<Box* const> boxes, float width) const {
    // Heights are asked for at the final widths, since a text that breaks gets higher.
    const std::vector<float> widths = Widths(boxes, width);
    float height = 0;
    for (std::size_t i = 0; i < boxes.size(); ++i)
        height =
            std::max(height, boxes[i]->Wanted(widths[i] - 2 * boxes[i]->margin.x).y + 2 * boxes[i]->margin.y);
    return {SumOf(widths, gap), height};
}

void Row::Place(std::span<Box* const> boxes, const Area& room) const {
    const std::vector<float> widths = Widths(boxes, room.Size().x);
    const Packing packing = PackingOf(static_cast<int>(pack), widths, gap, room.Size().x);
    float left = room.low.x + packing.start;
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        boxes[i]->Place({{left, room.low.y}, {left + widths[i], room.high.y}});
        left += widths[i] + packing.gap;
    }
}

void Column::Describe(ClassOf<Column>& it) {
    it.Field("gap", &Column::gap);
    it.Field("pack", &Column::pack);
}

Vector2 Column::Wanted(std::span<Box* const> boxes, float width) const {
    float widest = 0;
    std::vector<float> heights;
    for (const Box* box : boxes) {
        // `Unlimited` is passed on unchanged, or the margins would turn it into an ordinary width.
        const Vector2 wanted = box->Wanted(width == Box::Unlimited ? width : width - 2 * box->margin.x);
        widest = std::max(widest, wanted.x + 2 * box->margin.x);
        heights.push_back(wanted.y + 2 * box->margin.y);
    }
    return {widest, SumOf(heights, gap)};
}

void Column::Place(std::span<Box* const> boxes, const Area& room) const {
    // Unlike in a limited row, growing children begin with the height they want, so `Grow` never
    // makes them lower.
    std::vector<float> heights;
    for (const Box* box : boxes)
        heights.push_back(box->Wanted(room.Size().x - 2 * box->margin.x).y + 2 * box->margin.y);
    Grow(boxes, heights, gap, room.Size().y);
    const Packing packing = PackingOf(static_cast<int>(pack), heights, gap, room.Size().y);
    float top = room.high.y - packing.start;
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        boxes[i]->Place({{room.low.x, top - heights[i]}, {room.high.x, top}});
        top -= heights[i] + packing.gap;
    }
}

void Grid::Describe(ClassOf<Grid>& it) {
    it.Field("gap", &Grid::gap);
    it.Field("columns", &Grid::columns);
    it.Field("rowHeight", &Grid::rowHeight);
}

template <class Visit>
int Grid::ForCells(std::span<Box* const> boxes, Visit visit) const {
    const int count = std::max(columns, 1);
    int row = 0, column = 0;
    for (Box* const box : boxes) {
        // A wider child is cut to a full row, so that it fits into a new one.
        const int span = std::clamp(box->span, 1, count);
        // With 3 columns, spans of 2, 2 and 1 stand at column 0 of row 0 and at columns 0 and 2 of
        // row 1. What is left of a row stays empty.
        if (column + span > count) {
            ++row;
            column = 0;
        }
        visit(*box, row, column, span);
        column += span;
    }
    return boxes.empty() ? 0 : row + 1;
}

Vector2 Grid::Wanted(std::span<Box* const> boxes, float width) const {
    const auto count = static_cast<float>(std::max(columns, 1));
    Vector2 cell;
    int rows = ForCells(boxes, [&](const Box& box, int, int, int span) {
        const Vector2 wanted = box.Wanted(
            width == Box::Unlimited ? width : (width - gap * (count - 1)) / count * static_cast<float>(span));
        cell = {std::max(cell.x, wanted.x / static_cast<float>(span)), std::max(cell.y, wanted.y)};
    });
    if (rowHeight > 0)
        cell.y = rowHeight;
    return {cell.x * count + gap * (count - 1),
            (cell.y + gap) * static_cast<float>(rows) - (rows > 0 ? gap : 0)};
}

void Grid::Place(std::span<Box* const> boxes, const Area& room) const {
    const auto count = static_cast<float>(std::max(columns, 1));
    const int rows = ForCells(boxes, [](const Box&, int, int, int) {});
    const float width = (room.Size().x - gap * (count - 1)) / count;
    const float height =
        rowHeight > 0 ? rowHeight
                      : (room.Size().y - gap * static_cast<float>(rows - 1)) / static_cast<float>(rows);
    ForCells(boxes, [&](Box& box, int row, int column, int span) {
        // Room 110 wide, 3 columns, gap 10: cells are 30 wide, and a child with span 2 in column 1
        // reaches from 40 to 110, the gap it covers included.
        const float left = room.low.x + (width + gap) * static_cast<float>(column);
        const float top = room.high.y - (height + gap) * static_cast<float>(row);
        box.Place({{left, top - height},
                   {left + width * static_cast<float>(span) + gap * static_cast<float>(span - 1), top}});
    });
}
