/*
 * Measures the things of a map: their bounds, the points they stand on and how high their feet
 * reach. The corners of a kind's original are gathered once per game and remembered at its usual
 * size, and scale and turn of the single thing are applied afterwards. TurnedBox and Meet then
 * compare things with each other: SeenFrom brings one box into the space of another, where Meet
 * can test them axis by axis.
 */
#include "game/editor/PropBounds.h"

#include <algorithm>
#include <initializer_list>
#include <map>
#include <string>

#include "engine/PerGame.h"
#include "engine/content/Templates.h"
#include "engine/physics/TriangleMesh.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/Shape.h"
#include "game/world/map/MapObjects.h"

namespace {

/// Those are no scenery, but as large, and stand on the ground as that does.
bool IsWallOrArch(const MapRecords::WorldActor& thing) {
    return thing.Type == "Walkable";
}

// All other things have no bounds and an empty foot.
bool IsMeasured(const MapRecords::WorldActor& thing) {
    return thing.isAddressable || IsGate(thing) || IsWallOrArch(thing);
}

Ref<SceneObject> OriginalOf(const MapRecords::WorldActor& thing) {
    if (IsGate(thing))
        return Template("Editor gate");
    return thing.isAddressable ? PropOfMaps(thing.AddressableId)
                               : Template("Map")->Get<MapObjects>()->MadeOf(thing);
}

/// Under which its kind is known.
const std::string& KindOf(const MapRecords::WorldActor& thing) {
    // Gates share one entry under their type; the rest are told apart by their id.
    return IsGate(thing) ? thing.Type : thing.AddressableId;
}

void AddCorners(const Shape& shape, std::vector<Vector3>& corners) {
    // The shape's size spans its full width, so a size of (2, 4, 2) gives eight corners at 1, 2
    // and 1 to either side of its middle.
    for (const float x : {-0.5f, 0.5f})
        for (const float y : {-0.5f, 0.5f})
            for (const float z : {-0.5f, 0.5f})
                corners.push_back(shape.transform.World().Point(shape.size.Scaled({x, y, z})));
}

std::vector<Vector3> CornersOf(const SceneObject& prop) {
    std::vector<Vector3> corners;
    for (const Ref<Model>& model : prop.GetAllBelow<Model>())
        for (const Vector3 corner : SurfaceOf(model->name)->Positions())
            corners.push_back(model->transform.World().Point(corner));
    // An arch is made of nothing else.
    if (corners.empty())
        for (const Ref<Shape>& shape : prop.GetAllBelow<Shape>())
            AddCorners(*shape, corners);
    return corners;
}

// Keeps the corners near the ground, then takes the one farthest out in each of eight directions,
// 45 degrees apart. A corner may be farthest in several of them and is then listed more than once.
std::vector<Vector3> FootOf(const SceneObject& prop) {
    constexpr float OnGround = 0.1f;
    constexpr int Sides = 8;
    std::vector<Vector3> corners = CornersOf(prop), foot;
    const Bounds bounds = BoundsOfProp(prop).value_or(Bounds());
    // Some legs end a little above the ground.
    const float highest = std::max(-FeetOf(bounds), bounds.low.y) + OnGround;
    std::erase_if(corners, [&](Vector3 corner) { return corner.y > highest; });
    // The lowest corner is below the limit, so none are left only when the prop had none;
    // max_element would then have nothing to point to.
    for (int side = 0; side < Sides && !corners.empty(); ++side) {
        const Vector3 out = Quaternion::Euler(0, 360.0f / Sides * float(side), 0) * Vector3::Forward;
        foot.push_back(*std::ranges::max_element(corners, {}, [&](Vector3 one) { return Dot(one, out); }));
    }
    return foot;
}

}  // namespace

bool IsGate(const MapRecords::WorldActor& thing) {
    return thing.Type == "WarpGate";
}

std::optional<Bounds> BoundsOfProp(const SceneObject& prop) {
    std::optional<Bounds> whole;
    // Starts from the first corner, so that the prop's own place isn't drawn in when it lies
    // outside.
    for (const Vector3 corner : CornersOf(prop))
        whole = whole ? whole->Joined({corner, corner}) : Bounds{corner, corner};
    return whole;
}

std::optional<Bounds> BoundsOfProp(const MapRecords::WorldActor& thing) {
    // A land has hundreds of things of a few kinds, each with thousands of corners.
    static PerGame<std::map<std::string, std::optional<Bounds>>> known;
    if (!IsMeasured(thing))
        return {};
    // An entry is made even if no original is found, so that a kind without bounds isn't looked
    // for again.
    const auto [found, isNew] = known->try_emplace(KindOf(thing));
    if (const Ref<SceneObject> prop = isNew ? OriginalOf(thing) : nullptr)
        found->second = BoundsOfProp(*prop);
    return found->second;
}

// The reference stays good while other kinds are added, since a std::map doesn't move its entries.
const std::vector<Vector3>& FootOfProp(const MapRecords::WorldActor& thing) {
    static PerGame<std::map<std::string, std::vector<Vector3>>> known;
    static const std::vector<Vector3> none;
    if (!IsMeasured(thing))
        return none;
    const auto [found, isNew] = known->try_emplace(KindOf(thing));
    if (const Ref<SceneObject> prop = isNew ? OriginalOf(thing) : nullptr)
        found->second = FootOf(*prop);
    return found->second;
}

std::optional<Bounds> BoundsOfLook(const SceneObject& look) {
    // This counts shapes only where there are no models, so they are joined below in either case;
    // joining them twice changes nothing.
    std::optional<Bounds> whole = BoundsOfProp(look);
    std::vector<Vector3> corners;
    for (const Ref<Shape>& shape : look.GetAllBelow<Shape>())
        AddCorners(*shape, corners);
    for (const Vector3 corner : corners)
        whole = whole ? whole->Joined({corner, corner}) : Bounds{corner, corner};
    return whole;
}

float FeetOf(const Bounds& prop) {
    // One steps onto a floor. What hangs below it goes into the ground.
    constexpr float LeastFloor = 2, ThickestFloor = 2, Step = 0.45f;
    const Vector3 size = prop.Size();
    const bool isFloor = std::min(size.x, size.z) >= LeastFloor && size.y < ThickestFloor;
    // Only a piece that reaches farther below its place than above it has feet: from -5 to 1 gives
    // 5, from -3 to 4 gives 0. A floor 4 wide from -1 to 0.5 would get 1, and is held to 0.45.
    const float feet = prop.high.y < -prop.low.y ? -prop.low.y : 0;
    return isFloor ? std::min(feet, Step) : feet;
}

float FeetOf(const MapRecords::WorldActor& thing) {
    const std::optional<Bounds> bounds = BoundsOfProp(thing);
    // The limit for floors comes before the scale, so one of twice the height may stand at 0.9.
    return bounds ? FeetOf(*bounds) * thing.Scale.y : 0;
}

TurnedBox::TurnedBox(const MapRecords::WorldActor& thing)
    : place(thing.Position), turn(Quaternion::Euler(thing.Rotation)) {
    // Things that aren't measured get the default bounds.
    const Bounds usual = BoundsOfProp(thing).value_or(Bounds());
    // With a scale of -2, a side from -1 to 3 becomes 2 and -6, and joining the two puts them in
    // order again.
    const Vector3 low = usual.low.Scaled(thing.Scale), high = usual.high.Scaled(thing.Scale);
    // It may be mirrored.
    body = Bounds{low, low}.Joined({high, high});
}

// The result is relative to the viewer's place and sides, like the viewer's own body, so the two
// can go straight into Meet. It may be larger than the box: one 2 by 2, turned by 45 degrees, is
// seen about 2.83 wide.
Bounds TurnedBox::SeenFrom(const TurnedBox& viewer) const {
    const Quaternion back = viewer.turn.Inverse(), turned = back * turn;
    const Vector3 from = back * (place - viewer.place), middle = from + turned * body.Centre();
    // The middle lies inside the box, so starting there doesn't widen the result.
    Bounds seen{middle, middle};
    for (const float x : {body.low.x, body.high.x})
        for (const float y : {body.low.y, body.high.y})
            for (const float z : {body.low.z, body.high.z}) {
                const Vector3 corner = from + turned * Vector3{x, y, z};
                seen = seen.Joined({corner, corner});
            }
    return seen;
}

bool Meet(const Bounds& one, const Bounds& other, Vector3 gap) {
    return std::ranges::all_of(std::initializer_list{&Vector3::x, &Vector3::y, &Vector3::z}, [&](auto side) {
        return one.low.*side <= other.high.*side + gap.*side && other.low.*side <= one.high.*side + gap.*side;
    });
}
