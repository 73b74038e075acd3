#pragma once

#include <vector>

#include "engine/maths/Vector.h"

class LandForm;

/// Where on a generated map there is room among the rocks, also for the largest walkers, to stand and to get
/// everywhere else. It only counts, so it is the same on all peers, and needs no baked ways.
class OpenGround {
public:
    /// Half the map's width along x and z.
    explicit OpenGround(Vector2 limits);

    void Block(Vector3 place, float radius);
    /// All that nobody climbs.
    void BlockSteep(const LandForm& land);
    /// After the last rock: all but the largest connected part counts as blocked too.
    void KeepLargestPart();
    /// With so many metres around it.
    bool IsOpen(Vector3 place, float room) const;

private:
    /// The cells whose middles lie within that circle.
    std::vector<int> CellsAround(Vector3 place, float radius) const;
    std::vector<int> PartOf(int cell, std::vector<bool>& isSeen) const;

    Vector2 limits;
    int columns, rows;
    std::vector<bool> isBlocked;
};
