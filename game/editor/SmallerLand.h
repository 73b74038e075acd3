#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/editor/MapThings.h"

/// Where things go when their land gets smaller: closer to its middle. What lies around a gate stays there,
/// and groups stay as they are.
class SmallerLand {
public:
    /// `Outside` leaves what still lies on the land where it is, on ground that it knows.
    enum class Moves { Outside, All };

    /// With the `Limits` of the land before and now. Towards a larger side nothing moves.
    SmallerLand(const std::vector<MapThing>& things, Vector2 before, Vector2 now,
                Moves moves = Moves::Outside);

    /// As high as before; the ground may be another there.
    Vector3 PlaceOf(const MapThing& thing) const;

private:
    /// The middle of what it moves with.
    Vector3 AnchorOf(const MapThing& thing) const;

    /// Along one side.
    float Closer(float place, float anchor, float before, float now) const;

    Vector2 before, now;
    Moves moves;
    std::vector<Vector3> gates;
    std::map<std::string, Vector3> groups;
};
