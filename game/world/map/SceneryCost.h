#pragma once

#include <cstddef>

#include "engine/maths/Vector.h"
#include "game/world/map/MapRecords.h"

/// What it takes to build what a map has, and to keep it going, added up before any of it is created: a few
/// bytes of a record can ask for a camp, for a wall across the whole land, or for a gun turret with all its
/// joints and displays. It is measured by the templates.
class SceneryCost {
public:
    /// Half of the land's width along x and z, in metres. What lies beyond it is not walked on.
    explicit SceneryCost(Vector2 land) : land(land) {}

    /// With `isSolid`, its models get surfaces that stop whatever meets them; see `MapObjects::solidOnMaps`.
    void Add(const SceneObject& original, const MapRecords::WorldActor& thing, bool isSolid = false);

    /// All objects and shapes.
    std::size_t parts = 0;
    /// Corners of what is solid: of each, ways and shots ask again.
    std::size_t corners = 0;
    /// How many components have something to do in each frame or step.
    std::size_t works = 0;
    /// Square metres of land below what is solid; twice below two things.
    double covered = 0;

    /// No match opens such a map.
    bool IsTooMuch() const;
    /// Its works take a good part of each frame, and its maker gets no more of them.
    bool IsBusy() const;

private:
    Vector2 land;
};
