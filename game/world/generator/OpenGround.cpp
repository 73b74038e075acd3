/*
 * Marks on a grid of cells where walkers have no room. The edge is blocked from the start, then
 * slopes and rocks block more, and KeepLargestPart closes what can't be reached from the largest
 * part. That has to come after the last Block, and before IsOpen is asked for places that must be
 * reachable.
 */
#include "game/world/generator/OpenGround.h"

#include <algorithm>
#include <cmath>

#include "game/world/generator/LandForm.h"

namespace {

constexpr float OpenCell = 1.5f;
/// The radius of the largest walkers, and a little.
constexpr float WalkersRoom = 2;

}  // namespace

OpenGround::OpenGround(Vector2 limits)
    : limits(limits),
      columns(int(2 * limits.x / OpenCell)),
      rows(int(2 * limits.y / OpenCell)),
      isBlocked(std::size_t(columns * rows)) {
    // So no cell that is open lacks a neighbour.
    for (int cell = 0; cell < columns * rows; ++cell)
        isBlocked[cell] = cell < columns || cell >= columns * (rows - 1) || cell % columns == 0 ||
                          cell % columns == columns - 1;
}

std::vector<int> OpenGround::CellsAround(Vector3 place, float radius) const {
    // The half makes a cell's middle a whole number, so distances below are between middles.
    const float x = (place.x + limits.x) / OpenCell - 0.5f, z = (place.z + limits.y) / OpenCell - 0.5f,
                reach = radius / OpenCell;
    std::vector<int> cells;
    for (int row = std::max(int(z - reach), 0); row <= std::min(int(z + reach), rows - 1); ++row)
        for (int column = std::max(int(x - reach), 0); column <= std::min(int(x + reach), columns - 1);
             ++column)
            if (Vector2{float(column) - x, float(row) - z}.Length() <= reach)
                cells.push_back(row * columns + column);
    return cells;
}

void OpenGround::Block(Vector3 place, float radius) {
    for (const int cell : CellsAround(place, radius + WalkersRoom))
        isBlocked[cell] = true;
}

void OpenGround::BlockSteep(const LandForm& land) {
    constexpr float Climbed = 0.8f;
    for (int cell = 0; cell < columns * rows; ++cell) {
        const Vector3 middle{(float(cell % columns) + 0.5f) * OpenCell - limits.x, 0,
                             (float(cell / columns) + 0.5f) * OpenCell - limits.y};
        // A radius of 0 still blocks the cell and its four direct neighbours, because Block adds
        // the walkers' room.
        if (land.RiseAt(middle).Length() > Climbed)
            Block(middle, 0);
    }
}

std::vector<int> OpenGround::PartOf(int cell, std::vector<bool>& isSeen) const {
    std::vector<int> part{cell};
    isSeen[cell] = true;
    // The list is its own queue and grows while it is walked. Neighbours need no check of the
    // range, since the blocked edge already counts as seen.
    for (std::size_t i = 0; i < part.size(); ++i)
        for (const int next : {part[i] - 1, part[i] + 1, part[i] - columns, part[i] + columns})
            if (!isSeen[next]) {
                isSeen[next] = true;
                part.push_back(next);
            }
    return part;
}

void OpenGround::KeepLargestPart() {
    std::vector<bool> isSeen = isBlocked;
    std::vector<int> largest;
    for (int cell = 0; cell < columns * rows; ++cell)
        if (!isSeen[cell])
            if (std::vector<int> part = PartOf(cell, isSeen); part.size() > largest.size())
                largest = std::move(part);
    isBlocked.assign(isBlocked.size(), true);
    for (const int cell : largest)
        isBlocked[cell] = false;
}

bool OpenGround::IsOpen(Vector3 place, float room) const {
    // At least one cell wide, so that a room of 0 still finds a middle. Outside the grid there is
    // none, which counts as not open.
    const std::vector<int> cells = CellsAround(place, std::max(room, OpenCell));
    return !cells.empty() && std::ranges::none_of(cells, [&](int cell) { return bool(isBlocked[cell]); });
}
