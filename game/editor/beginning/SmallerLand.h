#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/physics/Bounds.h"
#include "game/editor/draft/MapThings.h"

/// Where things go when their land gets smaller: closer to its middle. What lies around a gate stays there,
/// and a group moves as a whole, unless the land is too small for it.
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
    /// Of the gate around which it lies, or else its own.
    Vector3 HomeOf(Vector3 place) const;
    /// Along one side, for all that lies between those two.
    float WayOf(float low, float high, float home, float before, float now) const;

    Vector2 before, now;
    Moves moves;
    std::vector<Vector3> gates;
    std::map<std::string, Bounds> groups;
};
