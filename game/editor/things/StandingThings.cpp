/*
 * Remembers what rests on some things, and later moves it down or up to fit what has become of
 * them. The constructor walks from the feet to what they hold and on from there, and keeps place
 * and holders of each as they are then, so it must run before the change. ComeDown runs after it,
 * skips what is gone or has moved meanwhile, and settles the rest from the lowest up, since how
 * far a thing comes down depends on how far its holders did.
 */
#include "game/editor/things/StandingThings.h"

#include <algorithm>
#include <limits>
#include <map>
#include <optional>
#include <set>

#include "game/editor/MapTable.h"
#include "game/editor/PropBounds.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/MovedThings.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

const MapTable& TableBelow() {
    return *WorldEditor::instance->table;
}

}  // namespace

StandingThings::StandingThings(std::vector<Ref<EditorActor>> feet) {
    if (feet.empty() || !EditorOptions::instance->Now().usesGravity)
        return;
    // Of their lower sides, but none is below what holds it: joined ceilings are hardly ever exactly as high.
    std::map<const EditorActor*, float> heights;
    // The lowest value lets a thing's own height win in the maximum further down. Being in the map
    // also keeps the feet themselves out of `all`.
    for (const Ref<EditorActor>& one : feet)
        heights[one.Get()] = std::numeric_limits<float>::lowest();
    const Holders holders;
    Holders::Things hanging;
    while (!feet.empty()) {
        const Ref<EditorActor> foot = feet.back();
        feet.pop_back();
        for (const Ref<EditorActor>& thing : holders.Near(*foot)) {
            // What is locked stays, with all that it holds.
            if (heights.contains(thing.Get()) || thing->IsLocked() || !Holders::IsInAir(*thing))
                continue;
            const Vector3 place = thing->Thing().actor.Position;
            const Holders::Hold hold = holders.Of(*thing);
            // What hangs beside a thing counts as held by it only while nothing is below; a wall
            // underneath takes precedence.
            const bool hangs = hold.below.empty();
            if (!Contains(hangs ? hold.beside : hold.below, foot))
                continue;
            if (hangs)
                hanging.push_back(thing);
            all.push_back({thing, place, hold});
            // If a ceiling at 3.00 leads to a joined one at 2.98, that one counts as 3.00 too. The
            // stable sort then keeps it after the one that it was found through.
            heights[thing.Get()] = std::max(place.y - FeetOf(thing->Thing().actor), heights[foot.Get()]);
            feet.push_back(thing);
        }
    }
    std::ranges::stable_sort(all, {}, [&](const Standing& one) { return heights[one.thing.Get()]; });
    // A platform that a maker has built in the air needs none of its parts.
    const std::set<const EditorActor*> free = holders.Unheld(hanging, Holders::Others::MustBeHeld);
    std::erase_if(
        all, [&](const Standing& one) { return one.hold.below.empty() && free.contains(one.thing.Get()); });
}

// Seeks a surface from the thing's lower side downwards and stands it there by its feet. The
// result keeps x and z and is never higher than `place`; it is none where no surface is found.
std::optional<Vector3> StandingThings::RestBelow(const EditorActor& thing, Vector3 place,
                                                 const std::vector<Ref<EditorActor>>& only) {
    MapRecords::WorldActor resting = thing.Thing().actor;
    const Vector3 foot = place - Vector3::Up * (FeetOf(resting) - Holders::Gap);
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

// Moves them within `moved`, which the caller has to note, as the other ComeDown does.
void StandingThings::ComeDown(MovedThings& moved) const {
    constexpr float LeastRise = 0.01f;
    std::vector<Standing> left = all;
    // What is deleted or already stands elsewhere has been dealt with, and its old place says
    // nothing any more.
    std::erase_if(left, [](const Standing& one) {
        return !one.thing || one.thing->Thing().actor.Position != one.place;
    });
    if (left.empty())
        return;
    Holders::Things things;
    for (const Standing& one : left)
        things.push_back(one.thing);
    // Asked once for them together, before any is lifted, so that those moved first don't change
    // the answer for the others.
    const std::set<const EditorActor*> falling = Holders().Unheld(things, Holders::Others::Hold);
    std::map<const EditorActor*, float> ways;
    for (const auto& [thing, place, hold] : left) {
        float rise = 0;
        for (const Ref<EditorActor>& one : hold.below)
            if (one)
                rise = std::max(rise, moved.RiseOn(*one, place));
        const bool isBuried = rise > LeastRise;
        // What can't be carried now stays where it is, and leaves no way in `ways` for what it
        // holds.
        if ((!isBuried && !falling.contains(thing.Get())) || !thing->BeginCarry())
            continue;
        // A ceiling comes down with what held it, not into the room below. But hills and rocks stop it.
        std::optional<float> way;
        // The shortest way of its holders counts: if one came down 3 and another 2, this comes
        // down 2 at most.
        for (const Holders::Things& holders : {hold.below, hold.beside})
            for (const Ref<EditorActor>& one : holders)
                if (const auto known = ways.find(one.Get()); known != ways.end())
                    way = std::min(way.value_or(known->second), known->second);
        Vector3 rest = RestBelow(*thing, place).value_or(place - Vector3::Up * way.value_or(0));
        // From 5 with a way of 2, a floor at 1 gives 3, but a hill at 4 stops it at 4.
        if (way)
            rest.y = std::max(rest.y, place.y - *way);
        // A rock that grows is even higher beside its top. What is right above it stays above.
        if (isBuried)
            rest = RestBelow(*thing, place + Vector3::Up * (2 * rise), hold.below)
                       .value_or(place + Vector3::Up * rise);
        // What a hill has stopped still passes on the full way of its holders, so its neighbours
        // aren't held up with it. One that was raised passes on a negative way.
        ways[thing.Get()] = isBuried || !way ? place.y - rest.y : *way;
        thing->transform.SetPosition(TableBelow().transform.PointToWorld(rest));
        moved.LeaveFallen(thing);
    }
}
