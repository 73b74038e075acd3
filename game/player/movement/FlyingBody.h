#pragma once

#include <optional>

#include "engine/physics/Physics.h"

/// What is around a player in flight, who feels the way with rays: where walls, ground and ceilings are, and
/// where one gets on from. Feet say where the player is, and a way is in metres.
class FlyingBody {
public:
    /// What belongs to that object is in nobody's way.
    explicit FlyingBody(const SceneObject& own) : own(own) {}

    /// What chest or head would meet, such as a roof. Also a wall that is so near, as to a head that leans
    /// over it, that the chest is in it already.
    std::optional<Hit> WallAhead(Vector3 feet, Vector3 way) const;
    /// Nothing that one could meet is anywhere near that way.
    bool IsInTheOpen(Vector3 feet, Vector3 way) const;
    /// What one could stand on behind the rim of a wall that way, if arms can pull the body up there.
    std::optional<Hit> RimAhead(Vector3 feet, Vector3 wall) const;
    /// What the legs have come to.
    std::optional<Hit> GroundAt(Vector3 feet) const;
    /// Whether the body fits there once the feet are lifted onto that ground.
    bool HasRoomAbove(Vector3 feet, float ground) const;
    /// The deck of something built hangs over the way up, and one would only bounce off.
    bool IsBelowDeck(Vector3 feet, Vector3 launch, float speed) const;
    /// Between walls that are so near on all sides.
    bool IsHemmedIn(Vector3 feet, float within) const;
    /// And not on a building, whose deck or wall one would leave without meaning to.
    bool StandsOnLand(Vector3 feet) const;
    /// Whether there is ground below, that way, from which ways lead on.
    bool LeadsDown(Vector3 feet, Vector3 ahead) const;

    /// The unseen wall around the level, if the place lies in or behind it.
    static std::optional<Hit> BorderBefore(Vector3 place);
    /// Whether units could walk from that baked ground to where players start.
    static bool LeadsHome(Vector3 ground);
    /// Ground from which they could. Without any it is the start itself, and none without a match.
    static std::optional<Vector3> NearestWayHome(Vector3 feet);

private:
    /// The nearest solid thing that way which the player doesn't carry; with a radius, for a ball.
    std::optional<Hit> Probe(Vector3 from, float radius, Vector3 way) const;

    const SceneObject& own;
};
