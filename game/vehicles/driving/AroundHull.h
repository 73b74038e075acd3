#pragma once

#include <optional>
#include <vector>

#include "engine/physics/Physics.h"

class Collider;
class Transform;

/// What stands around the hull of a vehicle and must not come into its cockpit. Baked ground keeps only the
/// vehicle's middle away from that. Walls are found by rays to its nose and tail, from the middle and from
/// the sides; lamps, signs and other posts slip between those and are looked for apart.
struct AroundHull {
    const Transform& hull;
    /// From its middle to its nose or tail.
    float halfLength;
    /// From its middle to its sides; 0 for one without corners.
    float halfWidth;

    /// Ways are directions in the world.
    bool IsBlocked(Vector3 way) const;
    /// To its right or left: off posts, and off what only one of its corners meets on that way. Zero where it
    /// can't slip past.
    Vector3 SlipPast(Vector3 way) const;
    /// The same for a turn, which what is behind it hinders, too.
    Vector3 RoomToTurn() const;

    /// How far it has to go for its corners to be out of the walls. None where it is too tight for that.
    std::optional<Vector3> PushOfWalls() const;
    std::vector<Ref<Collider>> Posts() const;
    /// After a move, whether that has brought it to others than these.
    bool HasMetPosts(const std::vector<Ref<Collider>>& known) const;

private:
    /// The nearest one on that way, from its middle or from that far aside.
    std::optional<Hit> WallBefore(Vector3 way, float aside = 0) const;
    std::vector<Ref<Collider>> PostsBefore(Vector3 way) const;
    Vector3 OffSide(Vector3 way) const;
};
