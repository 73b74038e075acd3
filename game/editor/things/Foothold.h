#pragma once

#include <functional>
#include <optional>

#include "game/world/map/MapRecords.h"

/// How high the place of a thing is when it stands on what is below it, in metres of the played world.
struct Foothold {
    /// Of a thing whose `Position` is on the ground or on another thing.
    Foothold(const MapRecords::WorldActor& thing, bool sinks);
    /// Where the thing would come to rest; none beside the land.
    static std::optional<Foothold> Below(const MapRecords::WorldActor& thing, bool sinks);

    /// By its own feet.
    float onFeet;
    /// So much deeper in a slope that its lower side doesn't hang in the air, if it sinks.
    float inSlope;

    /// How far somebody has lifted a thing that is so high, or below 0 how far they have sunk it. All between
    /// the two heights is neither: older maps have pieces on their feet in a slope, and the ground below
    /// others has changed since.
    float LiftOf(float height) const;
};

/// Of a building.
bool IsPiece(const MapRecords::WorldActor& thing);
/// Pieces do, gates, and what is so wide that one would see a side of it hang in the air. Small rocks and
/// plants stand well on one point, and one wants to see all of a plate.
bool SinksIntoSlopes(const MapRecords::WorldActor& thing);
/// How deep a thing on the ground sinks into a slope. The ground can be any that was or will be there.
float DepthInSlope(const MapRecords::WorldActor& thing, const std::function<float(Vector3)>& groundAt);
/// Where a thing stands whose `Position` is on the ground or on another thing.
Vector3 StandingPlace(const MapRecords::WorldActor& thing);
/// Whether a piece may be drawn there to join another one. It mustn't vanish in the ground, nor hang high
/// above all if it is made to stand, as a wall is; floors and roofs may, but not with the house on them that
/// comes along. Where there is no ground it can't be wrong.
bool MayStandThere(const MapRecords::WorldActor& thing, bool isBelowHouse = false);
