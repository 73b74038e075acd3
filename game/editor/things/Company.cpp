#include "game/editor/things/Company.h"

#include "game/editor/things/EditorActor.h"

namespace {

Company::Place PlaceOf(const Transform& transform) {
    return {transform.Position(), transform.Rotation(), transform.WorldScale()};
}

}  // namespace

Company::Company(const Ref<EditorActor>& leader) : Company(leader, leader->Group()) {}

Company::Company(const Ref<EditorActor>& leader, const std::vector<Ref<EditorActor>>& members)
    : leader(leader), start(PlaceOf(leader->transform)) {
    if (!leader->BeginCarry())
        return;
    const Quaternion back = start.rotation.Inverse();
    for (const Ref<EditorActor>& one : members)
        if (one != leader && one->BeginCarry()) {
            const Place place = PlaceOf(one->transform);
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
    const float growth = place.scale.x / start.scale.x;
    for (const auto& [thing, from] : others)
        if (thing && thing->IsCarried())
            thing->transform.SetLocalPlace(place.position + place.rotation * from.position * growth,
                                           place.rotation * from.rotation, from.scale * growth);
}

void Company::LetGo(bool stays) {
    if (leader)
        leader->EndCarry(stays);
    for (const auto& [thing, from] : others)
        if (thing)
            thing->EndCarry(stays);
}
