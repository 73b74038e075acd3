#include "game/editor/things/Company.h"

#include <algorithm>

#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/foundation/sound/SoundManager.h"

namespace {

/// By how much the sides of a thing grow, when what it is turned against grows so.
Vector3 GrowthOfSides(Quaternion turn, Vector3 growth) {
    const auto along = [&](Vector3 side) { return (turn * side).Scaled(growth).Length(); };
    return {along(Vector3::Right), along(Vector3::Up), along(Vector3::Forward)};
}

/// It was there, and is no more.
bool HasLeftLand(const Ref<EditorActor>& thing) {
    const MapTable& table = *WorldEditor::instance->table;
    return thing && thing->IsCarried() && table.IsOnLand(thing->Thing().actor.Position) &&
           !table.IsOnLand(table.transform.PointToLocal(thing->transform.Position()));
}

}  // namespace

Company::Company(const Ref<EditorActor>& leader) : Company(leader, leader->Group()) {}

Company::Company(const Ref<EditorActor>& leader, const std::vector<Ref<EditorActor>>& members)
    : leader(leader), start(Place::Of(leader->transform)) {
    if (!leader->BeginCarry())
        return;
    const Quaternion back = start.rotation.Inverse();
    for (const Ref<EditorActor>& one : members)
        if (one != leader && one->BeginCarry()) {
            const Place place = Place::Of(one->transform);
            others.push_back(
                {one, {back * (place.position - start.position), back * place.rotation, place.scale}});
        }
}

void Company::MoveTo(const Place& place) {
    // One that is locked stays, with all that it would take along.
    if (leader && leader->IsCarried())
        leader->transform.SetLocalPlace(place.position, place.rotation, place.scale);
    Follow(place);
}

void Company::Follow(const Place& place) {
    const Vector3 growth{place.scale.x / start.scale.x, place.scale.y / start.scale.y,
                         place.scale.z / start.scale.z};
    for (const auto& [thing, from] : others)
        if (thing && thing->IsCarried())
            thing->transform.SetLocalPlace(place.position + place.rotation * from.position.Scaled(growth),
                                           place.rotation * from.rotation,
                                           from.scale.Scaled(GrowthOfSides(from.rotation, growth)));
}

void Company::Resize(Vector3 scale) {
    MapRecords::WorldActor wanted = leader->Thing().actor;
    const float feet = FeetOf(wanted);
    wanted.Scale = scale;
    const Vector3 up = Vector3::Up * (FeetOf(wanted) - feet);
    MoveTo(
        {start.position + WorldEditor::instance->table->transform.VectorToWorld(up), start.rotation, scale});
}

bool Company::LeavesLand() const {
    return HasLeftLand(leader) || std::ranges::any_of(others, HasLeftLand, &Member::thing);
}

void Company::LetGo(bool stays) {
    const bool fits = !stays || !LeavesLand();
    if (!fits)
        SoundManager::instance->NotValid();
    if (leader)
        leader->EndCarry(stays && fits);
    for (const auto& [thing, from] : others)
        if (thing)
            thing->EndCarry(stays && fits);
}
