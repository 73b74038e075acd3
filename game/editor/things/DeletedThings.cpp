/*
 * Takes things off the map for everyone and keeps enough of each group to lay it down again.
 * TakeAway turns live actors into a Gone record and destroys them; Return checks the room and
 * builds new actors from such a record. Deleting and taking back pass through these two, and a
 * deed taken back notes its opposite, so both can alternate. Groups that went by Delete also wait
 * in `deleted`, from which BringBack and Offered take the last; an addition taken back lives only
 * in its deed.
 */
#include "game/editor/things/DeletedThings.h"

#include <algorithm>
#include <utility>

#include "engine/network/Network.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/beginning/SmallerLand.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/StandingThings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

/// Of those, what lies in the land.
DeletedThings::Things StillThere(const std::vector<MapThing>& things) {
    DeletedThings::Things found;
    for (const MapThing& thing : things)
        if (const Ref<EditorActor> there = EditorActor::Find(thing.id))
            found.push_back(there);
    return found;
}

std::string DeedWith(int id) {
    return "thing/" + std::to_string(id);
}

}  // namespace

void DeletedThings::OnFirstFrame() {
    EditorSelection::instance->Changed.Add(*this, [this] {
        if (const Ref<EditorActor> selected = EditorSelection::instance->Last();
            selected && selected != stayed)
            LeaveOffer();
    });
    MapDraft::instance->Opened.Add(*this, [this] { deleted.clear(); });
}

// ---- Going

DeletedThings::Gone DeletedThings::TakeAway(const Things& going) {
    Gone gone{.limits = MapDraft::instance->Map().terrain.Limits(), .ground = FormerGround::OfNow()};
    for (const Ref<EditorActor>& thing : going) {
        gone.things.push_back(thing->Thing());
        // Asked with the whole group as going, while all still stand. Of two spawners alike each
        // could go alone, but together, with no third, they make this false, and it stays false
        // for the rest of the loop.
        gone.areFree = gone.areFree && thing->WhyItStays(going).empty();
    }
    MapCopies::NoteWork();
    for (const Ref<EditorActor>& thing : going) {
        thing->object.Get<NetworkView>()->SetOwner(network->Room().Me().number);
        network->Destroy(thing->object);
    }
    return gone;
}

// Needs at least one thing, as the key of the deed is built from the first record.
void DeletedThings::Delete(const Things& going) {
    // As many as `Deeds` keeps.
    constexpr std::size_t Most = 100;
    stayed = EditorSelection::instance->Last();
    const StandingThings before(going);
    deleted.push_back(TakeAway(going));
    // Fills `fallen` in the stored record, so it must come before NoteDeleted, whose deed keeps a
    // copy of that record.
    before.ComeDown(deleted.back().fallen);
    NoteDeleted(deleted.back());
    // The 101st group pushes out the oldest. The deed of that one has its own copy and does not
    // depend on this list.
    if (deleted.size() > Most)
        deleted.erase(deleted.begin());
    isOffered = true;
}

void DeletedThings::NoteDeleted(const Gone& gone) {
    Deeds::instance->Note({// After a match it may lie there again, if it went while all were already leaving.
                           .isAsLeft = [=] { return StillThere(gone.things).empty(); },
                           .takeBack =
                               [=] {
                                   if (!instance->BringBack(gone))
                                       return false;
                                   NoteReturned(gone);
                                   return true;
                               },
                           .what = gone.What()});
}

void DeletedThings::NoteReturned(const Gone& gone) {
    Deeds::instance->Note({.isAsLeft = [=] { return StillThere(gone.things).size() == gone.things.size(); },
                           .takeBack =
                               [=] {
                                   const Things going = StillThere(gone.things);
                                   // All are asked before any goes, so one obstacle keeps the
                                   // whole group. It counts only if the group was free to go the
                                   // first time.
                                   for (const Ref<EditorActor>& thing : going)
                                       if (const std::string obstacle = thing->WhyItStays(going);
                                           gone.areFree && !obstacle.empty()) {
                                           SayNo(obstacle);
                                           return false;
                                       }
                                   instance->Delete(going);
                                   return true;
                               }});
}

// ---- Coming back

void DeletedThings::BringBack() {
    if (deleted.empty())
        return;
    // A copy, because BringBack erases the stored record while it still compares with this one.
    const Gone last = deleted.back();
    if (BringBack(last))
        Deeds::Forget(last.What());
}

bool DeletedThings::BringBack(const Gone& gone) {
    if (!Return(gone))
        return false;
    // Found by key and not by its place in the list, since a deed may return an older group than
    // the last. A group that begins with id 1007 has the key gone/1007.
    std::erase_if(deleted, [&](const Gone& one) { return one.What() == gone.What(); });
    lastBack = EditorSelection::instance->Last();
    SoundManager::instance->PlaySingle({"interface/item-snapped"});
    return true;
}

// The refusals come before the first Place, so a group that does not fit leaves the map as it was.
bool DeletedThings::Return(const Gone& gone) {
    const auto refuse = [](Catalogue::Room why) {
        Catalogue::instance->Refuse(why);
        return false;
    };
    const auto& [things, limits, ground, areFree, fallen] = gone;
    const Catalogue& catalogue = *Catalogue::instance;
    if (catalogue.Count().things + int(things.size()) > Catalogue::MostThings)
        return refuse(Catalogue::Room::Full);
    // Counted per entry first, so that three of one kind ask for three places at once and not
    // three times for one. Things without an entry are held only to the total.
    std::map<const Catalogue::Entry*, int> counts;
    for (const MapThing& thing : things)
        if (const Catalogue::Entry* entry = catalogue.EntryOf(thing))
            ++counts[entry];
    for (const auto& [entry, count] : counts)
        if (const Catalogue::Room room = catalogue.RoomToKeep(*entry, count); room != Catalogue::Room::Enough)
            return refuse(room);

    const SmallerLand closer(things, limits, MapDraft::instance->Map().terrain.Limits());
    Ref<EditorActor> first;
    for (MapThing thing : things) {
        const Vector3 way = closer.PlaceOf(thing) - thing.actor.Position;
        // The shift into the present land plus the change of height: from (40, 2, 0), with a place
        // at (30, 2, 0) and a rise of 1.5, it lands at (30, 3.5, 0).
        thing.actor.Position += way + Vector3::Up * ground.RiseOf(thing.id, way);
        const Ref<EditorActor> back = WorldEditor::instance->Place(thing);
        first = first ? first : back;
    }
    fallen.PutBack(ground);
    MapDraft::instance->NoteChange();
    EditorSelection::instance->Select(first);
    return true;
}

// ---- What was added

void DeletedThings::NoteAdded(const EditorActor& thing) {
    const int id = thing.Thing().id;
    const std::string group = thing.Thing().actor.groupUID;
    // Whoever carries it owns it from then on, and may have built it in.
    Deeds::instance->Note({.isAsLeft =
                               [=] {
                                   const Ref<EditorActor> added = EditorActor::Find(id);
                                   return added->object.Get<NetworkView>()->IsMine() &&
                                          added->Thing().actor.groupUID == group;
                               },
                           .isDeleted = [=] { return !EditorActor::Find(id); },
                           .takeBack = [=] { return TakeBackAdded(id); },
                           .what = DeedWith(id),
                           .things = {id}});
}

void DeletedThings::PutBack(const EditorActor& added) {
    Deeds::Forget(DeedWith(added.Thing().id));
    network->Destroy(added.object);
}

bool DeletedThings::TakeBackAdded(int id) {
    const Ref<EditorActor> added = EditorActor::Find(id);
    if (const std::string obstacle = added->WhyItStays(); !obstacle.empty()) {
        SayNo(obstacle);
        return false;
    }
    // TakeAway runs while this deed is being built, in the capture of takeBack, so the thing goes
    // here and not when the deed is taken back. Its record is not put into `deleted`, so BringBack
    // does not come upon it.
    Deeds::instance->Note({.isAsLeft = [=] { return !EditorActor::Find(id); },
                           .takeBack =
                               [=, gone = TakeAway({added})] {
                                   if (!Return(gone))
                                       return false;
                                   NoteAdded(*EditorActor::Find(id));
                                   return true;
                               }});
    return true;
}

// ---- The offer

bool DeletedThings::IsJustBack(const EditorActor& thing) const {
    return lastBack.Get() == &thing && !thing.IsCarried() && !thing.WasMoved();
}

const std::vector<MapThing>* DeletedThings::Offered() const {
    const Ref<EditorActor> selected = EditorSelection::instance->Last();
    // With nothing selected, or only what stayed, the flag decides. With another thing selected
    // the offer holds only if that one has just come back unmoved, so one group after the other
    // can be fetched.
    const bool isWanted = !selected || selected == stayed ? isOffered : IsJustBack(*selected);
    // Points into `deleted`, so it holds only until that list changes.
    return isWanted && !deleted.empty() ? &deleted.back().things : nullptr;
}
