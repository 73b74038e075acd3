#include "game/editor/things/DeletedThings.h"

#include <map>
#include <utility>

#include "engine/network/NetworkView.h"
#include "game/editor/Deeds.h"
#include "game/editor/MapDraft.h"
#include "game/editor/MapTable.h"
#include "game/editor/SmallerLand.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

float GroundAt(Vector3 place) {
    return WorldEditor::instance->table->GroundAt(place).value_or(Vector3{}).y;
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

void DeletedThings::Note(const std::vector<Ref<EditorActor>>& going) {
    // As many as `Deeds` keeps.
    constexpr std::size_t Most = 100;
    std::vector<MapThing> things;
    std::vector<int> ids;
    std::vector<float> grounds;
    for (const Ref<EditorActor>& thing : going) {
        things.push_back(thing->Thing());
        ids.push_back(thing->object.Get<NetworkView>()->id);
        grounds.push_back(GroundAt(things.back().actor.Position));
    }
    const int number = ++lastNumber;
    deleted.push_back({number, std::move(things), std::move(ids), MapDraft::instance->Map().terrain.Limits(),
                       std::move(grounds)});
    Deeds::instance->Note({.isThere = [=, this] { return FindIn(deleted, &Deed::number, number); },
                           .takeBack = [this] { return BringBack(); }});
    if (deleted.size() > Most)
        deleted.erase(deleted.begin());
    isOffered = true;
    stayed = EditorSelection::instance->Last();
}

Ref<EditorActor> DeletedThings::Find(int id) const {
    for (auto next = idsOfReturned.find(id); next != idsOfReturned.end(); next = idsOfReturned.find(id))
        id = next->second;
    const Ref<NetworkView> view = NetworkView::Find(id);
    return view ? view->object.Get<EditorActor>() : nullptr;
}

bool DeletedThings::BringBack() {
    const auto refuse = [](Catalogue::Room why) {
        Catalogue::instance->Refuse(why);
        return false;
    };
    if (deleted.empty())
        return false;
    const auto& [number, things, ids, limits, grounds] = deleted.back();
    const Catalogue& catalogue = *Catalogue::instance;
    if (catalogue.Count().things + int(things.size()) > Catalogue::MostThings)
        return refuse(Catalogue::Room::Full);
    std::map<const Catalogue::Entry*, int> counts;
    for (const MapThing& thing : things)
        if (const Catalogue::Entry* entry = catalogue.EntryOf(thing))
            ++counts[entry];
    for (const auto& [entry, count] : counts)
        if (const Catalogue::Room room = catalogue.RoomFor(*entry, count); room != Catalogue::Room::Enough)
            return refuse(room);

    const SmallerLand closer(things, limits, MapDraft::instance->Map().terrain.Limits());
    Ref<EditorActor> first;
    for (std::size_t one = 0; one < things.size(); ++one) {
        MapThing thing = things[one];
        if (const Vector3 place = closer.PlaceOf(thing); place != thing.actor.Position)
            thing.actor.Position = place + Vector3::Up * (GroundAt(place) - grounds[one]);
        const Ref<EditorActor> back = WorldEditor::instance->Place(thing);
        idsOfReturned[ids[one]] = back->object.Get<NetworkView>()->id;
        first = first ? first : back;
    }
    deleted.pop_back();
    MapDraft::instance->NoteChange();
    EditorSelection::instance->Select(first);
    lastBack = first;
    SoundManager::instance->PlaySingle({"interface/item-snapped"});
    return true;
}

bool DeletedThings::IsJustBack(const EditorActor& thing) const {
    return lastBack.Get() == &thing && !thing.IsCarried() && !thing.CanTakeBack();
}

const MapThing* DeletedThings::Offered() const {
    const Ref<EditorActor> selected = EditorSelection::instance->Last();
    const bool isWanted = !selected || selected == stayed ? isOffered : IsJustBack(*selected);
    return isWanted && !deleted.empty() ? &deleted.back().things.front() : nullptr;
}
