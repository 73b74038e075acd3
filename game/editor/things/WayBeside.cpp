#include "game/editor/things/WayBeside.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/Holders.h"
#include "game/editor/things/SnapPointController.h"
#include "game/editor/things/StandingThings.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

/// Small things are hardly seen on the table, but one sees something happen at this distance.
constexpr float NearestCopy = 3, FarthestCopy = 10;

const MapTable& TableAround() {
    return *WorldEditor::instance->table;
}

Bounds BoundsOfAll(const ThingGroup& things) {
    Bounds whole = (*things.begin())->Reach();
    for (const Ref<EditorActor>& one : things)
        whole = whole.Joined(one->Reach());
    return whole;
}

/// In whole steps, if things stay on the grid.
float StepBeside(float width, float grid, float farthest) {
    constexpr float Gap = 0.5f;
    const float wanted = std::clamp(width + Gap, NearestCopy, farthest);
    return grid > 0 ? std::max(std::min(std::ceil(wanted / grid), std::floor(farthest / grid)), 1.0f) * grid
                    : wanted;
}

/// Zones have others in them, and where a solid thing is seen, the box around it doesn't count.
bool IsBody(const Collider& collider) {
    const Ref<EditorActor> thing = collider.object.GetAbove<EditorActor>();
    return thing && !thing->IsZone() &&
           (!collider.object.Get<EditorActor>() || !thing->object.FindChild("Look")->GetBelow<Collider>());
}

/// Surfaces are all that is met of most things. Whoever is in one of them can't see the side through which
/// they would come in.
bool IsWithinSolid(Vector3 place) {
    constexpr float Far = 10;
    const LayerMask solid = LayersNamed({"EditedThings"});
    for (const Vector3 way :
         {Vector3::Up, Vector3::Right, -Vector3::Right, Vector3::Forward, -Vector3::Forward}) {
        const std::vector<Hit> fromHere = physics->RayAll(place, way, Far, solid, Triggers::Skip);
        for (const Hit& one : physics->RayAll(place + way * Far, -way, Far, solid, Triggers::Skip))
            if (!FindIn(fromHere, &Hit::collider, one.collider))
                return true;
    }
    return false;
}

bool IsFree(const EditorActor& thing, Vector3 way) {
    // It touches what it stands on.
    constexpr float Inner = 0.95f, Foot = 0.3f;
    const MapRecords::WorldActor& actor = thing.Thing().actor;
    const Transform& table = TableAround().transform;
    const std::optional<Bounds> prop = BoundsOfProp(actor);
    const Quaternion turn = prop ? Quaternion::Euler(actor.Rotation) : Quaternion();
    const Bounds reach = thing.Reach();
    Bounds body = prop ? Bounds{prop->low.Scaled(actor.Scale), prop->high.Scaled(actor.Scale)}
                       : Bounds{table.PointToLocal(reach.low) - actor.Position,
                                table.PointToLocal(reach.high) - actor.Position};
    body.low.y = std::min(std::max(body.low.y, 0.0f) + Foot, body.Centre().y);
    const Vector3 middle = actor.Position + way + turn * body.Centre();
    return std::ranges::none_of(
               physics->InBox(table.PointToWorld(middle), body.Size() * (Inner / 2 * table.WorldScale().x),
                              table.Rotation() * turn),
               [](const Ref<Collider>& one) { return IsBody(*one); }) &&
           !IsWithinSolid(table.PointToWorld(middle));
}

/// Pieces lead on from the one that is copied, as if they were joined to it.
std::optional<Vector3> WayToJoin(const EditorActor& piece) {
    constexpr float Opposite = -0.99f, Level = 0.01f;
    const std::vector<Ref<SnapPointController>> points = piece.object.GetAllBelow<SnapPointController>();
    const auto standsOnThings = [&](Vector3 place) { return !Holders::Below(piece, place).empty(); };
    // Beside one on a slope, it would hang in the air.
    const auto hangs = [](const MapRecords::WorldActor& thing) {
        constexpr float Gap = 0.2f;
        const std::optional<Foothold> foothold = Foothold::Below(thing, true);
        return foothold && foothold->LiftOf(thing.Position.y) > Gap;
    };
    for (const Ref<SnapPointController>& end : points)
        for (const Ref<SnapPointController>& start : points) {
            const Vector3 way = TableAround().transform.VectorToLocal(end->transform.Position() -
                                                                      start->transform.Position());
            if (Dot(end->transform.Forward(), start->transform.Forward()) > Opposite ||
                std::abs(way.y) > Level)
                continue;
            MapRecords::WorldActor there = piece.Thing().actor;
            there.Position += way;
            if (TableAround().IsOnLand(there.Position) && MayStandThere(there) && IsFree(piece, way) &&
                standsOnThings(there.Position) == standsOnThings(piece.Thing().actor.Position) &&
                (!hangs(there) || hangs(piece.Thing().actor)))
                return way;
        }
    return {};
}

/// Up or down, so that the copy stands there as it does here.
Vector3 Upright(const EditorActor& thing, Vector3 way) {
    const Vector3 place = thing.Thing().actor.Position;
    if (!EditorOptions::instance->Now().usesGravity)
        return way;
    if (thing.Group().size() == 1 && !Holders::Below(thing, place).empty())
        return Holders::Below(thing, place + way).empty()
                   ? StandingThings::RestBelow(thing, place + way).value_or(place + way) - place
                   : way;
    const std::optional<Vector3> from = TableAround().GroundAt(place),
                                 to = TableAround().GroundAt(place + way);
    return from && to ? way + Vector3::Up * (to->y - from->y) : way;
}

}  // namespace

Vector3 WayBeside(const EditorActor& thing) {
    constexpr float Farther = 1.5f;
    constexpr Vector3 Sides[] = {{1, 0, 0}, {-1, 0, 0},  {0, 0, 1},  {0, 0, -1},
                                 {1, 0, 1}, {-1, 0, -1}, {1, 0, -1}, {-1, 0, 1}};
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    const ThingGroup all = thing.Group();
    if (options.snapObjects && !options.snapToGrid && all.size() == 1)
        if (const std::optional<Vector3> way = WayToJoin(thing))
            return *way;
    const float scale = TableAround().transform.WorldScale().x,
                grid = options.snapToGrid ? options.gridSize / scale : 0;
    const Vector3 size = BoundsOfAll(all).Size() * (1 / scale);
    std::optional<Vector3> nearest;
    for (float more = 0; more < FarthestCopy; more += std::max(Farther, grid))
        for (const Vector3 side : Sides) {
            const float farthest = FarthestCopy / side.Length();
            const Vector3 flat = side.Scaled(
                {StepBeside(size.x + more, grid, farthest), 0, StepBeside(size.z + more, grid, farthest)});
            if (!std::ranges::all_of(all, [&](const Ref<EditorActor>& one) {
                    return TableAround().IsOnLand(one->Thing().actor.Position + flat);
                }))
                continue;
            const Vector3 way = Upright(thing, flat);
            if (std::ranges::all_of(all, [&](const Ref<EditorActor>& one) { return IsFree(*one, way); }))
                return way;
            nearest = nearest.value_or(way);
        }
    return nearest.value_or(Vector3());
}
