#include "game/editor/things/MovedThings.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/editor/Deeds.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/things/EditorActor.h"

namespace {

/// Things rise and sink with the ground.
bool IsSamePlaceOnLand(const MapRecords::WorldActor& one, const MapRecords::WorldActor& other) {
    constexpr float Same = 0.01f;
    return (one.Position - other.Position).Flat().Length() < Same &&
           Distance(one.Scale, other.Scale) < Same &&
           IsNear(Quaternion::Euler(one.Rotation), Quaternion::Euler(other.Rotation));
}

}  // namespace

void MovedThings::PutDown(const Ref<EditorActor>& thing, bool stays) {
    const MapRecords::WorldActor before = thing->Thing().actor;
    thing->EndCarry(stays);
    const MapRecords::WorldActor& after = thing->Thing().actor;
    if (before.Position != after.Position || !IsSamePlaceOnLand(before, after))
        moves.push_back({thing, before, after});
}

void MovedThings::Note() const {
    if (moves.empty())
        return;
    Deeds::instance->Note({.isThere = [all = moves] { return std::ranges::any_of(all, &Move::IsThere); },
                           .takeBack = [all = moves] { TakeBack(all); }});
}

Ref<EditorActor> MovedThings::Move::Thing() const {
    Ref<EditorActor> found = thing;
    if (!found && !after.UID.empty())
        for (const Ref<EditorActor>& one : FindAll<EditorActor>())
            if (one->Thing().actor.UID == after.UID)
                found = one;
    return found && IsSamePlaceOnLand(found->Thing().actor, after) ? found : nullptr;
}

void MovedThings::TakeBack(const std::vector<Move>& moves) {
    const Transform& table = WorldEditor::instance->table->transform;
    bool isDone = false;
    for (const Move& move : moves) {
        const Ref<EditorActor> thing = move.Thing();
        if (!thing || !thing->BeginCarry())
            continue;
        thing->transform.SetLocalPlace(table.PointToWorld(move.before.Position),
                                       Quaternion::Euler(move.before.Rotation), move.before.Scale);
        thing->EndCarry();
        isDone = true;
    }
    if (!isDone)
        SayNo("ThingIsLocked");
}
