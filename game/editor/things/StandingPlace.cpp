/*
 * Works out heights from the bounds of a prop and the ground of the table. StandingPlace lifts a
 * thing by its feet and lowers a building piece by what DepthInSlope finds; IsBuried compares the
 * middle of a thing with the ground there. Positions are in the table's own space.
 */
#include "game/editor/things/StandingPlace.h"

#include <algorithm>

#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/SnapPointController.h"
#include "game/world/map/MapObjects.h"

namespace {

// How far the ground falls away under the four lower corners, zero for a piece that stands above
// the ground, as on another thing.
float DepthInSlope(const MapRecords::WorldActor& piece, const Bounds& bounds) {
    // More of it would be missed, and what is as flat as a floor would vanish.
    constexpr float MostOfHeight = 0.25f, OnGround = 0.01f;
    const MapTable& table = *WorldEditor::instance->table;
    const float height = piece.Position.y;
    const std::optional<Vector3> ground = table.GroundAt(piece.Position);
    if (!ground || height > ground->y + OnGround)
        return 0;
    float lowest = height;
    for (const float x : {bounds.low.x, bounds.high.x})
        for (const float z : {bounds.low.z, bounds.high.z}) {
            const Vector3 arm = Quaternion::Euler(piece.Rotation) * Vector3{x, 0, z}.Scaled(piece.Scale);
            if (const std::optional<Vector3> corner = table.GroundAt(piece.Position + arm))
                lowest = std::min(lowest, corner->y);
        }
    // A piece 3 high sinks 0.4 if its lowest corner is 0.4 down, but only 0.75 if that is 1.2
    // down.
    return std::min(height - lowest, bounds.Size().y * piece.Scale.y * MostOfHeight);
}

}  // namespace

Vector3 StandingPlace(const MapRecords::WorldActor& thing) {
    const std::optional<Bounds> bounds = BoundsOfProp(thing);
    if (!bounds)
        return thing.Position;
    const bool isPiece = bool(PropOfMaps(thing.AddressableId)->GetBelow<SnapPointController>());
    return thing.Position + Vector3::Up * (FeetOf(*bounds) * thing.Scale.y -
                                           (isPiece ? DepthInSlope(thing, *bounds) : 0));
}

bool IsBuried(const MapRecords::WorldActor& thing) {
    const std::optional<Bounds> bounds = BoundsOfProp(thing);
    const std::optional<Vector3> ground = WorldEditor::instance->table->GroundAt(thing.Position);
    // The middle is turned and scaled with the thing; without bounds, its position counts instead.
    const Vector3 middle = bounds ? bounds->Centre().Scaled(thing.Scale) : Vector3();
    return ground && ground->y > (thing.Position + Quaternion::Euler(thing.Rotation) * middle).y;
}
