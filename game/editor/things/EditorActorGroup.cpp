// Of `EditorActor`: its group, which is joined, copied and deleted as one.

#include "game/editor/things/EditorActor.h"

#include <algorithm>
#include <map>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/text/Guid.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/MapCopies.h"
#include "game/editor/MapDraft.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/pages/Catalogue.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

/// Those that the map may have once more, with the ones before them.
EditorActor::Things WithRoomForCopies(EditorActor::Things things) {
    // The count in copies starts at 1 for each entry and rises with each thing of it, so copies
    // made in one deed count against each other. With three things of one entry, RoomFor is asked
    // about 1, 2 and 3, and the first ones in the list are kept for as long as it says Enough.
    const Catalogue& catalogue = *Catalogue::instance;
    std::map<const Catalogue::Entry*, int> copies;
    std::erase_if(things, [&](const Ref<EditorActor>& thing) {
        // A thing that has no entry in the catalogue is not limited here and stays in the list.
        const Catalogue::Entry* entry = catalogue.EntryOf(thing->Thing());
        return entry && catalogue.RoomFor(*entry, ++copies[entry]) != Catalogue::Room::Enough;
    });
    return things;
}

}  // namespace

// Searches all things for the same group id, so the result is a snapshot that later changes of ids
// don't touch.
EditorActor::Things EditorActor::Group() const {
    const std::string& group = thing.actor.groupUID;
    Things members = FindAll<EditorActor>();
    std::erase_if(members, [&](const Ref<EditorActor>& one) {
        // An empty id means no group. Without that check, all things that are in no group would
        // count as one.
        return one.Get() != this && (group.empty() || one->thing.actor.groupUID != group);
    });
    return members;
}

bool EditorActor::MayJoinGroup() const {
    // These types never join, whatever list they are in.
    constexpr const char* Alone[] = {"LootBox", "AlienArtifact"};
    using enum MapThing::List;
    // Maps keep no groups of places, so the other half of such a one is alone when the map opens again.
    return !std::ranges::count(Alone, thing.actor.Type) && thing.list != PlayerSpawns &&
           thing.list != EnemySpawns && thing.list != DropPoints && thing.list != StartPoint &&
           (thing.actor.groupUID.empty() || Group().size() == 1);
}

void EditorActor::SetGroup(const std::string& id) {
    // Change takes a whole record, so the id is set in a copy and everything else stays as it was.
    MapThing wanted = thing;
    wanted.actor.groupUID = id;
    Change(wanted);
}

// Gives all of them one new id, which replaces the id of any group they were in before.
void EditorActor::Join(const Things& things) {
    // One alone would get an id that nothing else has.
    if (things.size() < 2)
        return;
    const std::string group = NewGuid();
    for (const Ref<EditorActor>& one : things)
        one->SetGroup(group);
}

void EditorActor::BreakGroup() {
    // Group() runs once, before the first id is cleared, so the loop still reaches every member
    // although the group dissolves meanwhile.
    for (const Ref<EditorActor>& one : Group())
        one->SetGroup("");
}

// ---- Copying

Ref<EditorActor> EditorActor::CloneAs(const std::function<MapThing(const EditorActor&)>& copyOf) {
    // Copies the whole group. copyOf supplies the record for each copy, while the ids are set
    // here. The result is the copy of this thing, or empty if none was made.
    const Catalogue& catalogue = *Catalogue::instance;
    const Things group = Group();
    // The full map is checked with the whole group, before single kinds are. If two more things
    // fit and the group has three, nothing is copied at all.
    if (catalogue.Count().things + int(group.size()) > Catalogue::MostThings) {
        catalogue.Refuse(Catalogue::Room::Full);
        return {};
    }
    const Things copied = WithRoomForCopies(group);
    // Here the rest is still copied; the player is only told that some were left out.
    if (copied.size() < group.size())
        catalogue.Refuse(Catalogue::Room::NoMoreOfThese);
    MapDraft::instance->NoteChange();
    // Copies get a group of their own, or they would join that of the originals. A single copy
    // gets none.
    const std::string groupId = copied.size() > 1 ? NewGuid() : "";
    Ref<EditorActor> copy;
    for (const Ref<EditorActor>& one : copied) {
        MapThing thing = copyOf(*one);
        // Set after copyOf, so that an id taken over from the original can't remain.
        thing.actor.UID = NewGuid();
        thing.actor.groupUID = groupId;
        const Ref<EditorActor> made = WorldEditor::instance->Place(thing);
        // The first copy stands in until that of this thing comes, and remains the result if this
        // thing itself had no room.
        if (!copy || one.Get() == this)
            copy = made;
    }
    return copy;
}

// ---- Deleting

bool EditorActor::IsNeeded(const Things& going) const {
    using enum MapThing::List;
    // Where there is but one stage, players also earn without them.
    if (thing.list == MineralSpots && MapDraft::instance->Map().stages.size() < 2)
        return false;
    // Things of these lists may all go, however few are left; of the NetworkActors, only a Spawner
    // can be needed.
    if (thing.list == StandardActors || thing.list == PathIndicators || thing.list == MinerWayPoints ||
        (thing.list == NetworkActors && thing.actor.Type != "Spawner"))
        return false;
    // Needed means that no other thing of the same list, kind, stage and team would remain. Those
    // in going count as gone already.
    return std::ranges::none_of(FindAll<EditorActor>(), [&](const Ref<EditorActor>& other) {
        return other.Get() != this && !Contains(going, other) && other->thing.list == thing.list &&
               other->Kind() == Kind() && other->thing.stage == thing.stage &&
               other->thing.actor.Team == thing.actor.Team;
    });
}

// An empty answer means that it may go. Otherwise it is the key of the text that Delete shows.
std::string EditorActor::WhyItStays(const Things& going) const {
    if (CreatorOf(object.Get<NetworkView>()->id) != network->Room().Me().number &&
        !network->Room().IsMaster())
        return "OthersMadeThis";
    return IsNeeded(going) ? "MapNeedsThis" : "";
}

EditorActor::Things EditorActor::DeletableOfGroup() const {
    // The list grows while it is used to judge the next one. If a group holds the last two of a
    // needed kind, the first may go because the second remains, and the second then stays. Judged
    // against an empty list, both would go.
    Things going;
    for (const Ref<EditorActor>& one : Group())
        if (one->WhyItStays(going).empty())
            going.push_back(one);
    return going;
}

void EditorActor::Delete() {
    const Things going = DeletableOfGroup();
    Things staying = Group();
    std::erase_if(staying, [&](const Ref<EditorActor>& one) { return Contains(going, one); });
    if (staying.empty()) {
        SoundManager::instance->PlayCloseMenu();
    } else {
        SoundManager::instance->NotValid();
        // The list is complete by now and has only grown since each thing was judged, so whatever
        // was needed then still is, and the reason isn't empty.
        ContextualUIController::instance->ShowBanner(
            LocalizationManager::GetText(staying.front()->WhyItStays(going)), true);
    }
    // Nothing was changed, so no work is noted and the group stays as it is.
    if (going.empty())
        return;
    MapCopies::NoteWork();
    // One alone is no group, and may join another.
    if (staying.size() == 1)
        staying.front()->SetGroup("");
    for (const Ref<EditorActor>& one : going) {
        // The master may also delete what others made, so ownership is taken before the thing is
        // destroyed.
        one->object.Get<NetworkView>()->SetOwner(network->Room().Me().number);
        network->Destroy(one->object);
    }
}
