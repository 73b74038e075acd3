#include "game/editor/things/MovedThings.h"

#include <algorithm>
#include <utility>

#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/Deeds.h"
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

bool IsElsewhere(const MapRecords::WorldActor& before, const MapRecords::WorldActor& after) {
    return before.Position != after.Position || !IsSamePlaceOnLand(before, after);
}

}  // namespace

void MovedThings::PutDown(const Ref<EditorActor>& thing, bool stays) {
    const MapRecords::WorldActor before = thing->Thing().actor;
    if (moves.empty() && stays && IsElsewhere(before, thing->ThingAsSeen().actor))
        ground = FormerGround::OfNow();
    thing->EndCarry(stays);
    const MapRecords::WorldActor& after = thing->Thing().actor;
    if (IsElsewhere(before, after))
        moves.push_back({thing->Thing().id, before, after});
}

void MovedThings::LeaveFallen(const Ref<EditorActor>& thing) {
    const std::size_t count = moves.size();
    PutDown(thing, true);
    if (moves.size() > count)
        moves.back().hasFallen = true;
}

float MovedThings::RiseOn(const EditorActor& foot, Vector3 place) const {
    constexpr float Same = 0.01f;
    const auto move = std::ranges::find(moves, foot.Thing().id, &Move::id);
    if (move == moves.end() || (move->after.Position - move->before.Position).Flat().Length() > Same)
        return 0;
    const float above = place.y - move->before.Position.y;
    return move->after.Position.y + above * move->after.Scale.y / move->before.Scale.y - place.y;
}

void MovedThings::Note() const {
    if (moves.empty())
        return;
    std::vector<int> ids;
    for (const Move& move : moves)
        ids.push_back(move.id);
    const auto isAsLeft = [](const Move& move) {
        return move.hasFallen || move.IsDeleted() || move.IsThere();
    };
    Deeds::instance->Note({.isAsLeft = [=, all = moves] { return std::ranges::all_of(all, isAsLeft); },
                           .isDeleted = [all = moves] { return std::ranges::all_of(all, &Move::IsDeleted); },
                           .takeBack = [all = moves, before = ground] { return TakeBack(all, before); },
                           .what = moves.size() == 1 ? "thing/" + std::to_string(moves.front().id) : "",
                           .things = ids});
}

bool MovedThings::Move::IsDeleted() const {
    return !EditorActor::Find(id);
}

Ref<EditorActor> MovedThings::Move::Thing() const {
    const Ref<EditorActor> found = EditorActor::Find(id);
    return found && IsSamePlaceOnLand(found->Thing().actor, after) ? found : nullptr;
}

void MovedThings::PutBack(const FormerGround& before) const {
    std::vector<Move> left = moves;
    std::erase_if(left, [](const Move& move) { return !move.IsThere(); });
    MovedThings back;
    GoBack(left, before, back);
}

bool MovedThings::TakeBack(const std::vector<Move>& moves, const FormerGround& ground) {
    MovedThings back;
    const bool isDone = GoBack(moves, ground, back);
    back.Note();
    if (!isDone)
        SayNo("ThingIsLocked");
    return isDone;
}

bool MovedThings::GoBack(const std::vector<Move>& moves, const FormerGround& ground, MovedThings& back) {
    const Transform& table = WorldEditor::instance->table->transform;
    std::vector<std::pair<Ref<EditorActor>, Move>> taken;
    for (const Move& move : moves) {
        // One alone may have been moved on in the same go.
        const Ref<EditorActor> thing = moves.size() == 1 ? EditorActor::Find(move.id) : move.Thing();
        if (thing && thing->BeginCarry()) {
            taken.emplace_back(thing, move);
        } else if (thing && !move.hasFallen) {
            for (const auto& [one, itsMove] : taken)
                one->EndCarry(false);
            return false;
        }
    }
    for (const auto& [thing, move] : taken) {
        const Vector3 place = move.before.Position + Vector3::Up * ground.RiseOf(move.id);
        thing->transform.SetLocalPlace(table.PointToWorld(place), Quaternion::Euler(move.before.Rotation),
                                       move.before.Scale);
        if (move.hasFallen)
            back.LeaveFallen(thing);
        else
            back.PutDown(thing, true);
    }
    return true;
}
