#include "game/editor/things/WayBeside.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/StandingThings.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

/// Small things are hardly seen on the table, but one sees something happen at this distance.
constexpr float NearestCopy = 3;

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
float StepBeside(float width, float grid) {
    constexpr float Gap = 0.5f;
    const float wanted = std::max(width + Gap, NearestCopy);
    return grid > 0 ? std::ceil(wanted / grid) * grid : wanted;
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
    const std::optional<Bounds> bounds = BoundsOfProp(actor);
    if (!bounds)
        return true;
    Bounds body{bounds->low.Scaled(actor.Scale), bounds->high.Scaled(actor.Scale)};
    body.low.y = std::min(std::max(body.low.y, 0.0f) + Foot, body.Centre().y);
    const Quaternion turn = Quaternion::Euler(actor.Rotation);
    const Vector3 middle = actor.Position + way + turn * body.Centre();
    const Transform& table = TableAround().transform;
    return std::ranges::none_of(
               physics->InBox(table.PointToWorld(middle), body.Size() * (Inner / 2 * table.WorldScale().x),
                              table.Rotation() * turn),
               [](const Ref<Collider>& one) { return IsBody(*one); }) &&
           !IsWithinSolid(table.PointToWorld(middle));
}

}  // namespace

Vector3 WayBeside(const EditorActor& thing) {
    constexpr float Farther = 1.5f, Farthest = 45;
    const MapTable& table = TableAround();
    const EditorOptions::Record& options = EditorOptions::instance->Now();
    const ThingGroup all = thing.Group();
    const float scale = table.transform.WorldScale().x,
                grid = options.snapToGrid ? options.gridSize / scale : 0;
    const Vector3 size = BoundsOfAll(all).Size() * (1 / scale), place = thing.Thing().actor.Position;
    const bool stands =
        options.usesGravity && all.size() == 1 && !StandingThings::Below(thing, place).empty();
    std::optional<Vector3> nearest;
    for (float more = 0; more < Farthest; more += std::max(Farther, grid))
        for (const Vector3 side : {Vector3::Right, -Vector3::Right, Vector3::Forward, -Vector3::Forward}) {
            Vector3 way = side * StepBeside(std::abs(Dot(size, side)) + more, grid);
            if (!std::ranges::all_of(all, [&](const Ref<EditorActor>& one) {
                    return table.IsOnLand(one->Thing().actor.Position + way);
                }))
                continue;
            const std::optional<Vector3> from = table.GroundAt(place), to = table.GroundAt(place + way);
            if (stands && StandingThings::Below(thing, place + way).empty())
                way = StandingThings::RestBelow(thing, place + way) - place;
            else if (!stands && options.usesGravity && from && to)
                way.y = to->y - from->y;
            if (std::ranges::all_of(all, [&](const Ref<EditorActor>& one) { return IsFree(*one, way); }))
                return way;
            nearest = nearest.value_or(way);
        }
    return nearest.value_or(Vector3());
}
