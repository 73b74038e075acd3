#include "game/editor/things/StandingThings.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <set>

#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/MovedThings.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

/// In metres of the played world. What stands is never quite exact.
constexpr float Gap = 0.1f;

const MapTable& TableBelow() {
    return *WorldEditor::instance->table;
}

bool IsInAir(const EditorActor& thing) {
    const MapRecords::WorldActor& actor = thing.Thing().actor;
    const std::optional<Vector3> ground = TableBelow().GroundAt(actor.Position);
    // To measure their feet takes longer.
    const auto isAbove = [&](float feet) { return !ground || actor.Position.y - feet > ground->y + Gap; };
    return isAbove(0) && isAbove(FeetOf(actor));
}

}  // namespace

StandingThings::StandingThings(std::vector<Ref<EditorActor>> feet) {
    std::set<const EditorActor*> known;
    for (const Ref<EditorActor>& one : feet)
        known.insert(one.Get());
    while (!feet.empty() && EditorOptions::instance->Now().usesGravity) {
        const Ref<EditorActor> foot = feet.back();
        feet.pop_back();
        const Bounds reach = foot->Reach();
        const Vector3 gap = Vector3::One * (Gap * TableBelow().transform.WorldScale().x);
        for (const Ref<Collider>& collider : physics->InBox(reach.Centre(), reach.Size() / 2 + gap))
            if (const Ref<EditorActor> thing = collider->object.GetAbove<EditorActor>();
                thing && !known.contains(thing.Get()) && Add(thing, foot)) {
                known.insert(thing.Get());
                feet.push_back(thing);
            }
    }
    std::ranges::stable_sort(all, {}, [](const Standing& one) { return one.place.y; });
}

bool StandingThings::Add(const Ref<EditorActor>& thing, const Ref<EditorActor>& foot) {
    if (thing->IsZone() || thing->IsCarried() || !IsInAir(*thing))
        return false;
    const Vector3 place = thing->Thing().actor.Position;
    std::vector<Ref<EditorActor>> below = Below(*thing, place);
    if (!Contains(below, foot))
        return false;
    all.push_back({thing, place, std::move(below)});
    return true;
}

std::vector<Ref<EditorActor>> StandingThings::Below(const EditorActor& thing, Vector3 place) {
    // Pieces that are joined side by side touch each other too.
    constexpr float Inner = 0.9f, Least = 0.05f;
    const MapRecords::WorldActor& actor = thing.Thing().actor;
    const Bounds body = BoundsOfProp(actor).value_or(Bounds());
    const Quaternion turn = Quaternion::Euler(0, actor.Rotation.y, 0);
    const float foot = place.y - FeetOf(body) * actor.Scale.y;
    const Vector3 middle = place + turn * body.Centre().Scaled(actor.Scale);
    const Vector3 half = body.Size().Scaled(actor.Scale) * (Inner / 2);
    const Transform& table = TableBelow().transform;
    std::vector<Ref<EditorActor>> below;
    for (const Ref<Collider>& collider :
         physics->InBox(table.PointToWorld({middle.x, foot, middle.z}),
                        Vector3{std::max(half.x, Least), Gap, std::max(half.z, Least)} * table.WorldScale().x,
                        table.Rotation() * turn, LayersNamed({"EditedThings"}), Triggers::Skip)) {
        const Ref<EditorActor> other = collider->object.GetAbove<EditorActor>();
        if (other && other.Get() != &thing && !other->IsCarried() && !Contains(below, other) &&
            table.PointToLocal(collider->WorldBounds().low).y < foot - Least)
            below.push_back(other);
    }
    return below;
}

std::optional<Vector3> StandingThings::RestBelow(const EditorActor& thing, Vector3 place,
                                                 const std::vector<Ref<EditorActor>>& only) {
    MapRecords::WorldActor resting = thing.Thing().actor;
    const Vector3 foot = place - Vector3::Up * (FeetOf(resting) - Gap);
    const std::optional<Vector3> surface =
        TableBelow().SurfaceAlong(TableBelow().transform.PointToWorld(foot), -Vector3::Up, only);
    if (!surface)
        return {};
    resting.Position = {place.x, surface->y, place.z};
    return Vector3{place.x, std::min(StandingPlace(resting).y, place.y), place.z};
}

void StandingThings::ComeDown() const {
    MovedThings moved;
    ComeDown(moved);
    moved.Note();
}

void StandingThings::ComeDown(MovedThings& moved) const {
    constexpr float LeastRise = 0.01f;
    std::map<const EditorActor*, float> ways;
    for (const auto& [thing, place, below] : all) {
        if (!thing || thing->Thing().actor.Position != place)
            continue;
        float rise = 0;
        for (const Ref<EditorActor>& one : below)
            if (one)
                rise = std::max(rise, moved.RiseOn(*one, place));
        const bool isBuried = rise > LeastRise;
        if ((!isBuried && !Below(*thing, place).empty()) || !thing->BeginCarry())
            continue;
        // A ceiling comes down with its walls, not into the room between them.
        std::optional<float> way;
        for (const Ref<EditorActor>& one : below)
            if (const auto known = ways.find(one.Get()); known != ways.end())
                way = std::min(way.value_or(known->second), known->second);
        // A rock that grows is even higher beside its top. What is right above it stays above.
        const Vector3 rest = isBuried ? RestBelow(*thing, place + Vector3::Up * (2 * rise), below)
                                            .value_or(place + Vector3::Up * rise)
                             : way ? place - Vector3::Up * *way
                                   : RestBelow(*thing, place).value_or(place);
        ways[thing.Get()] = place.y - rest.y;
        thing->transform.SetPosition(TableBelow().transform.PointToWorld(rest));
        moved.PutDown(thing, true);
    }
}
