/*
 * Finds the things that share a `groupUID` and joins, parts, copies or deletes them together. The
 * id in a thing's record is all that ties a group; the list of members is gathered once, when a
 * `ThingGroup` is made, and later changes of ids don't reach it. Copying asks the `Catalogue` for
 * room before it places anything, and deleting sorts out first what may go and then hands that
 * over in one call.
 */
#include "game/editor/things/ThingGroup.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/objects/Find.h"
#include "engine/text/Guid.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorActor.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

void SetGroup(EditorActor& thing, const std::string& id) {
    MapThing wanted = thing.Thing();
    wanted.actor.groupUID = id;
    thing.Change(wanted);
}

/// Those that the map may have once more, with the ones before them.
ThingGroup::Things WithRoomForCopies(const ThingGroup::Things& things) {
    const Catalogue& catalogue = *Catalogue::instance;
    std::vector<const Catalogue::Entry*> entries;
    for (const Ref<EditorActor>& thing : things)
        entries.push_back(catalogue.EntryOf(thing->Thing()));
    const std::vector<Catalogue::Room> rooms = catalogue.RoomFor(entries);
    ThingGroup::Things copied;
    for (std::size_t i = 0; i < things.size(); ++i)
        if (rooms[i] == Catalogue::Room::Enough)
            copied.push_back(things[i]);
    return copied;
}

}  // namespace

ThingGroup::ThingGroup(const EditorActor& thing) : members{thing.object.Get<EditorActor>()} {
    const std::string& id = thing.Thing().actor.groupUID;
    // Things without a group all have an empty id, so comparing it would gather all of those here.
    if (id.empty())
        return;
    for (const Ref<EditorActor>& one : FindAll<EditorActor>())
        if (one.Get() != &thing && one->Thing().actor.groupUID == id)
            members.push_back(one);
}

// What is left out keeps its old id. When two of a group of three are joined, the sizes 3 and 2
// differ, so the two get a new id and the third is alone under the former one.
void ThingGroup::Join(const Things& things) {
    if (things.size() < 2)
        return;
    const ThingGroup known = things.front()->Group();
    if (known.size() == things.size() && std::ranges::is_permutation(known, things))
        return;
    const std::string id = NewGuid();
    for (const Ref<EditorActor>& one : things)
        SetGroup(*one, id);
}

bool ThingGroup::MayJoin() const {
    // Maps keep no groups of places, so the other half of such a one is alone when the map opens again.
    return members.size() == 1 && MayHave(members.front()->Thing());
}

bool ThingGroup::MayHave(const MapThing& thing) {
    constexpr const char* Alone[] = {"LootBox", "AlienArtifact"};
    using enum MapThing::List;
    return !std::ranges::count(Alone, thing.actor.Type) && thing.list != PlayerSpawns &&
           thing.list != EnemySpawns && thing.list != DropPoints && thing.list != StartPoint;
}

Ref<EditorActor> ThingGroup::Largest() const {
    // Of those with the same size it is the one that was asked, which then stays where it is.
    return *std::ranges::max_element(members, {}, [](const Ref<EditorActor>& one) {
        // The key is compared from left to right, so an unlocked zone comes before a locked thing,
        // whatever their sizes. Sides of 1, 1 and 8 have the same mean as a cube with sides of 2;
        // then x decides, 2000 against 1000, for the cube.
        const Vector3 scale = one->ThingAsSeen().actor.Scale;
        // Those that were sized together and are turned differently aren't exactly as large.
        const auto rounded = [](float side) { return std::round(side * 1000); };
        // What is locked can't lead the others. The sides of zones are metres, and say nothing beside things.
        return std::tuple(!one->IsLocked(), !one->IsZone(), rounded(std::cbrt(scale.x * scale.y * scale.z)),
                          rounded(scale.x), rounded(scale.y));
    });
}

void ThingGroup::Break() const {
    for (const Ref<EditorActor>& one : members)
        SetGroup(*one, "");
}

// ---- Copying

Ref<EditorActor> ThingGroup::Copy(const std::function<MapThing(const EditorActor&)>& copyOf) const {
    const Catalogue& catalogue = *Catalogue::instance;
    // The limit of the whole map refuses the group altogether: with room for three, none of five
    // is copied. The limits asked for below leave out just the members they concern.
    if (catalogue.Count().things + int(members.size()) > Catalogue::MostThings) {
        catalogue.Refuse(Catalogue::Room::Full);
        return {};
    }
    const Things copied = WithRoomForCopies(members);
    if (copied.size() < members.size())
        catalogue.Refuse(Catalogue::Room::NoMoreOfThese);
    MapDraft::instance->NoteChange();
    // A copy that is left alone gets no id, and so is no group of one.
    const std::string id = copied.size() > 1 ? NewGuid() : "";
    // If the thing that was asked has no room, this is the copy of the next one that has. It stays
    // empty if there is room for none.
    Ref<EditorActor> first;
    for (const Ref<EditorActor>& one : copied) {
        MapThing thing = copyOf(*one);
        thing.id = 0;
        thing.actor.UID = NewGuid();
        thing.actor.groupUID = id;
        const Ref<EditorActor> copy = WorldEditor::instance->PlaceNew(thing);
        if (!first)
            first = copy;
    }
    return first;
}

// ---- Deleting

ThingGroup::Things ThingGroup::Deletable() const {
    // What may go so far is passed along, so the answer for a member can depend on those before
    // it.
    Things going;
    for (const Ref<EditorActor>& one : members)
        if (one->WhyItStays(going).empty())
            going.push_back(one);
    return going;
}

std::string ThingGroup::WhyItStays() const {
    // Empty as soon as one member may go, since `Delete` then takes that part and leaves the rest.
    return Deletable().empty() ? members.front()->WhyItStays() : "";
}

void ThingGroup::Delete() const {
    const Things going = Deletable();
    Things staying = members;
    std::erase_if(staying, [&](const Ref<EditorActor>& one) { return Contains(going, one); });
    if (staying.empty()) {
        SoundManager::instance->PlayCloseMenu();
    } else {
        SayNo(staying.front()->WhyItStays(going));
    }
    if (!going.empty())
        DeletedThings::instance->Delete(going);
}
