#include "game/editor/things/Foothold.h"

#include <algorithm>

#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/SnapPointController.h"
#include "game/world/map/MapObjects.h"

namespace {

float DepthInSlope(const MapRecords::WorldActor& piece, const Bounds& bounds) {
    // Nobody would see what is sunk much deeper, least of all a floor.
    constexpr float MostOfHeight = 0.45f, OnGround = 0.01f;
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
    return std::min(height - lowest, bounds.Size().y * piece.Scale.y * MostOfHeight);
}

}  // namespace

Vector3 StandingPlace(const MapRecords::WorldActor& thing) {
    const std::optional<Bounds> bounds = BoundsOfProp(thing);
    if (!bounds)
        return thing.Position;
    const bool isPiece = bool(PropOfMaps(thing.AddressableId)->GetBelow<SnapPointController>());
    return thing.Position +
           Vector3::Up * (FeetOf(*bounds) * thing.Scale.y - (isPiece ? DepthInSlope(thing, *bounds) : 0));
}

bool MayStandThere(const MapRecords::WorldActor& thing) {
    constexpr float MostAir = 1;
    const std::optional<Bounds> bounds = BoundsOfProp(thing);
    const MapTable& table = *WorldEditor::instance->table;
    const std::optional<Vector3> ground = table.GroundAt(thing.Position);
    if (!bounds || !ground)
        return true;
    const Vector3 middle = Quaternion::Euler(thing.Rotation) * bounds->Centre().Scaled(thing.Scale);
    if (ground->y > (thing.Position + middle).y)
        return false;
    // Floors lie below their own place, and may lead on from the top of a ramp.
    return bounds->low.y < 0 || thing.Position.y - table.SurfaceBelow(thing.Position)->y < MostAir;
}
