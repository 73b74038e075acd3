#include "game/editor/things/Holders.h"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/PieceKind.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

const MapTable& TableHere() {
    return *WorldEditor::instance->table;
}

}  // namespace

Holders::Holders() {
    for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
        if (!thing->IsCarried() && !thing->IsZone())
            all.emplace_back(thing, thing->Reach());
}

bool Holders::IsInAir(const EditorActor& thing) {
    const MapRecords::WorldActor& actor = thing.Thing().actor;
    const std::optional<Vector3> ground = TableHere().GroundAt(actor.Position);
    // To measure their feet takes longer.
    const auto isAbove = [&](float feet) { return !ground || actor.Position.y - feet > ground->y + Gap; };
    return isAbove(0) && isAbove(FeetOf(actor));
}

Holders::Things Holders::Below(const EditorActor& thing, Vector3 place) {
    // Pieces that are joined side by side touch each other too.
    constexpr float Inner = 0.9f, Least = 0.05f;
    const MapRecords::WorldActor& actor = thing.Thing().actor;
    const Bounds body = BoundsOfProp(actor).value_or(Bounds());
    const Quaternion turn = Quaternion::Euler(0, actor.Rotation.y, 0);
    const float foot = place.y - FeetOf(body) * actor.Scale.y;
    const Vector3 middle = place + turn * body.Centre().Scaled(actor.Scale);
    const Vector3 half = body.Size().Scaled(actor.Scale) * (Inner / 2);
    const Transform& table = TableHere().transform;
    Things below;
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

Holders::Things Holders::Near(const EditorActor& thing) const {
    const Bounds reach = thing.Reach();
    const Vector3 gap = Vector3::One * (Gap * TableHere().transform.WorldScale().x);
    Things near;
    for (const auto& [other, space] : all)
        if (other.Get() != &thing && Meet(reach, space, gap))
            near.push_back(other);
    return near;
}

Holders::Hold Holders::Of(const EditorActor& thing) const {
    const MapRecords::WorldActor& actor = thing.Thing().actor;
    if (!PieceKind::Of(actor).hangs)
        return {Below(thing, actor.Position), {}};
    // What lies on it, or only meets its lower edge, is not at its side.
    constexpr Vector3 AtSide{Gap, -Gap, Gap}, AboveOrBelow{-Gap, Gap, -Gap};
    const TurnedBox box(actor);
    Hold hold;
    bool mayStand = false;
    for (const Ref<EditorActor>& other : Near(thing)) {
        const Bounds space = TurnedBox(other->Thing().actor).SeenFrom(box);
        const bool isPiece = PieceKind::Of(other->Thing().actor).isPiece;
        if (isPiece && Meet(box.body, space, AtSide))
            hold.beside.push_back(other);
        mayStand = mayStand || !isPiece || Meet(box.body, space, AboveOrBelow);
    }
    if (mayStand)
        hold.below = Below(thing, actor.Position);
    return hold;
}

std::set<const EditorActor*> Holders::Unheld(Things things, Others others) const {
    std::set<const EditorActor*> unheld;
    for (const Ref<EditorActor>& thing : things)
        unheld.insert(thing.Get());
    std::multimap<const EditorActor*, const EditorActor*> holds;
    std::vector<const EditorActor*> held;
    for (std::size_t next = 0; next < things.size(); ++next) {
        const Ref<EditorActor> thing = things[next];
        const auto [below, beside] = Of(*thing);
        for (const Things& holders : {below, beside})
            for (const Ref<EditorActor>& holder : holders) {
                holds.emplace(holder.Get(), thing.Get());
                if (!unheld.insert(holder.Get()).second)
                    continue;
                if (others == Others::Hold || !IsInAir(*holder))
                    held.push_back(holder.Get());
                else
                    things.push_back(holder);
            }
    }
    while (!held.empty()) {
        const EditorActor* const one = held.back();
        held.pop_back();
        if (unheld.erase(one))
            for (auto [next, end] = holds.equal_range(one); next != end; ++next)
                held.push_back(next->second);
    }
    return unheld;
}
