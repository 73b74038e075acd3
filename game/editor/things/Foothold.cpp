/*
 * Works out at what height a thing stands and how far it sinks into sloping ground, so that no
 * side of it hangs in the air. DepthInSlope measures the depth from the ground around the thing.
 * Foothold keeps two heights made from it, on the feet and sunk in, and the functions after it use
 * these to place things or to judge whether a place will do.
 */
#include "game/editor/things/Foothold.h"

#include <algorithm>

#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/PieceKind.h"

namespace {

/// None for what stands on another thing.
float DepthNow(const MapRecords::WorldActor& thing) {
    constexpr float OnGround = 0.01f;
    const MapTable& table = *WorldEditor::instance->table;
    const float height = thing.Position.y;
    const std::optional<Vector3> ground = table.GroundAt(thing.Position);
    // Higher than this, the thing rests on something else, and the slope below doesn't matter.
    if (!ground || height > ground->y + OnGround)
        return 0;
    return DepthInSlope(thing, [&](Vector3 at) {
        const std::optional<Vector3> there = table.GroundAt(at);
        return there ? there->y : height;
    });
}

}  // namespace

// The position is taken as the point on the ground where the thing would stand unsunk; the result
// is how far to lower it from there. Without known bounds it is 0.
float DepthInSlope(const MapRecords::WorldActor& thing, const std::function<float(Vector3)>& groundAt) {
    // Nobody would see what is sunk much deeper, least of all a floor.
    constexpr float MostOfHeight = 0.45f, Shown = 0.05f;
    const std::optional<Bounds> bounds = BoundsOfProp(thing);
    if (!bounds)
        return 0;
    const Quaternion turn = Quaternion::Euler(thing.Rotation);
    if (!IsPiece(thing)) {
        float depth = 0;
        for (const Vector3 foot : FootOfProp(thing)) {
            const float under = std::min(foot.y + FeetOf(*bounds), 0.0f) * thing.Scale.y;
            const Vector3 beside = turn * Vector3{foot.x, 0, foot.z}.Scaled(thing.Scale);
            // The widest gap below any foot counts. With the position at 2, a foot level with it
            // and ground at 1.7 below that foot, the depth is 0.3.
            depth = std::max(depth, thing.Position.y + under - groundAt(thing.Position + beside));
        }
        return std::min(depth, bounds->Size().y * thing.Scale.y * MostOfHeight);
    }
    // Pieces are measured at the four corners of their bounds, turned and scaled as they stand.
    // Starting from the position itself keeps the depth from going below 0 where all corners are
    // higher.
    float lowest = thing.Position.y, highest = lowest;
    for (const float x : {bounds->low.x, bounds->high.x})
        for (const float z : {bounds->low.z, bounds->high.z}) {
            const float ground = groundAt(thing.Position + turn * Vector3{x, 0, z}.Scaled(thing.Scale));
            lowest = std::min(lowest, ground);
            highest = std::max(highest, ground);
        }
    const float feet = FeetOf(*bounds), height = feet > 0 ? bounds->high.y + feet : bounds->Size().y;
    const float depth = std::min(thing.Position.y - lowest, height * thing.Scale.y * MostOfHeight);
    // One wants to see all of a floor or a roof.
    if (depth <= 0 || !PieceKind::Of(thing).isDeck)
        return depth;
    // The highest ground must stay a little below the deck. With position 0, feet 0.3, scale 1 and
    // ground up to 0.1, it sinks by 0.15 at most.
    return std::clamp(thing.Position.y + (feet - Shown) * thing.Scale.y - highest, 0.0f, depth);
}

// Members are initialized in the order in which the class declares them, and inSlope is reckoned
// from onFeet, so onFeet has to be declared first.
Foothold::Foothold(const MapRecords::WorldActor& thing, bool sinks)
    : onFeet(thing.Position.y + FeetOf(thing)), inSlope(onFeet - (sinks ? DepthNow(thing) : 0)) {}

std::optional<Foothold> Foothold::Below(const MapRecords::WorldActor& thing, bool sinks) {
    const std::optional<Vector3> surface = WorldEditor::instance->table->SurfaceBelow(thing.Position);
    if (!surface)
        return {};
    MapRecords::WorldActor standing = thing;
    // The depth is measured from the position, so a copy is moved down to the surface first.
    standing.Position = *surface;
    return Foothold(standing, sinks);
}

float Foothold::LiftOf(float height) const {
    // What stands is never quite exact.
    constexpr float Loose = 0.05f;
    // Heights between the two count as standing. With onFeet 2 and inSlope 1.7, a height of 2.3
    // gives 0.3, 1.9 gives 0 and 1.5 gives -0.2.
    return height > onFeet + Loose ? height - onFeet : std::min(height - inSlope, 0.0f);
}

bool IsPiece(const MapRecords::WorldActor& thing) {
    return PieceKind::Of(thing).isPiece;
}

bool SinksIntoSlopes(const MapRecords::WorldActor& thing) {
    constexpr float Wide = 2.5f, ThickestPlate = 2;
    if (IsPiece(thing) || IsGate(thing))
        return true;
    const std::optional<Bounds> bounds = BoundsOfProp(thing);
    // Without bounds the size is zero, so such a thing doesn't sink.
    const Vector3 size = bounds ? bounds->Size().Scaled(thing.Scale) : Vector3::Zero;
    return std::max(size.x, size.z) >= Wide && size.y > ThickestPlate;
}

Vector3 StandingPlace(const MapRecords::WorldActor& thing) {
    return {thing.Position.x, Foothold(thing, SinksIntoSlopes(thing)).inSlope, thing.Position.z};
}

bool MayStandThere(const MapRecords::WorldActor& thing, bool isBelowHouse) {
    // Air between the feet and the surface below must be less than this: 0.9 passes, 1 doesn't.
    constexpr float MostAir = 1;
    std::optional<Bounds> bounds = BoundsOfProp(thing);
    const MapTable& table = *WorldEditor::instance->table;
    const std::optional<Vector3> ground = table.GroundAt(thing.Position);
    if (!bounds || !ground)
        return true;
    // Thick floors are in the ground up to their feet anyway.
    bounds->low.y = std::max(bounds->low.y, -FeetOf(*bounds));
    const Vector3 middle = Quaternion::Euler(thing.Rotation) * bounds->Centre().Scaled(thing.Scale);
    // With its middle under the ground, more of it would be buried than seen.
    if (ground->y > (thing.Position + middle).y)
        return false;
    // Floors may lead on from the top of a ramp.
    return (!isBelowHouse && PieceKind::Of(thing).hangs) ||
           thing.Position.y - FeetOf(thing) - table.SurfaceBelow(thing.Position)->y < MostAir;
}
