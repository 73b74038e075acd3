#pragma once

#include <vector>

#include "game/editor/ground/GroundSheet.h"
#include "game/world/map/MapRecords.h"

/// Finds where a match can take place in a land that is there already: on level ground, clear of its scenery,
/// and where one can walk to.
class MatchGround {
public:
    /// Its pictures are read.
    explicit MatchGround(const MapRecords::World& map);

    /// The best place near that one for something of this radius. The next things keep away from it.
    Vector3 PlaceNear(Vector3 wanted, float radius);

private:
    /// A square of the land, by its middle.
    struct Patch {
        Vector3 middle;
        /// It belongs to the largest part of the land through which one can walk.
        bool isOpen = false;
    };
    struct Taken {
        Vector3 middle;
        float radius;
    };

    Vector3 OnGround(Vector3 place) const;
    void FindPatches();
    void OpenLargestPart();
    /// How bad a place is, in metres of way that one would go for a better one.
    float FaultsAt(Vector3 place, float radius) const;

    Vector2 limits;
    GroundSheet ground;
    /// Row by row.
    std::vector<Patch> patches;
    int columns = 0;
    std::vector<Taken> taken;
};
