#include "game/editor/things/DeletedThings.h"

#include <map>
#include <utility>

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

void DeletedThings::Note(std::vector<MapThing> things) {
    constexpr std::size_t Most = 50;
    std::vector<float> grounds;
    for (const MapThing& thing : things)
        grounds.push_back(GroundAt(thing.actor.Position));
    const int number = ++lastNumber;
    deleted.push_back(
        {number, std::move(things), MapDraft::instance->Map().terrain.Limits(), std::move(grounds)});
    Deeds::instance->Note({.isThere = [=, this] { return FindIn(deleted, &Deed::number, number); },
                           .takeBack = [this] { BringBack(); }});
    if (deleted.size() > Most)
        deleted.erase(deleted.begin());
    isOffered = true;
    stayed = EditorSelection::instance->Last();
}

void DeletedThings::BringBack() {
    if (deleted.empty())
        return;
    const auto& [number, things, limits, grounds] = deleted.back();
    const Catalogue& catalogue = *Catalogue::instance;
    if (catalogue.Count().things + int(things.size()) > Catalogue::MostThings)
        return catalogue.Refuse(Catalogue::Room::Full);
    std::map<const Catalogue::Entry*, int> counts;
    for (const MapThing& thing : things)
        if (const Catalogue::Entry* entry = catalogue.EntryOf(thing))
            ++counts[entry];
    for (const auto& [entry, count] : counts)
        if (const Catalogue::Room room = catalogue.RoomFor(*entry, count); room != Catalogue::Room::Enough)
            return catalogue.Refuse(room);

    const SmallerLand closer(things, limits, MapDraft::instance->Map().terrain.Limits());
    Ref<EditorActor> first;
    for (std::size_t one = 0; one < things.size(); ++one) {
        MapThing thing = things[one];
        if (const Vector3 place = closer.PlaceOf(thing); place != thing.actor.Position)
            thing.actor.Position = place + Vector3::Up * (GroundAt(place) - grounds[one]);
        const Ref<EditorActor> back = WorldEditor::instance->Place(thing);
        first = first ? first : back;
    }
    deleted.pop_back();
    MapDraft::instance->NoteChange();
    EditorSelection::instance->Select(first);
    lastBack = first;
    SoundManager::instance->PlaySingle({"interface/item-snapped"});
}

bool DeletedThings::IsJustBack(const EditorActor& thing) const {
    return lastBack.Get() == &thing && !thing.IsCarried() && !thing.CanTakeBack();
}

const MapThing* DeletedThings::Offered() const {
    const Ref<EditorActor> selected = EditorSelection::instance->Last();
    const bool isWanted = !selected || selected == stayed ? isOffered : IsJustBack(*selected);
    return isWanted && !deleted.empty() ? &deleted.back().things.front() : nullptr;
}
