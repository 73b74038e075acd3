#include "game/editor/things/DeletedThings.h"

#include <map>
#include <utility>

#include "game/editor/MapDraft.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/foundation/sound/SoundManager.h"

void DeletedThings::Note(std::vector<MapThing> things) {
    constexpr std::size_t Most = 50;
    deleted.push_back(std::move(things));
    if (deleted.size() > Most)
        deleted.erase(deleted.begin());
}

void DeletedThings::BringBack() {
    if (deleted.empty())
        return;
    const Catalogue& catalogue = *Catalogue::instance;
    if (catalogue.Count().things + int(deleted.back().size()) > Catalogue::MostThings)
        return catalogue.Refuse(Catalogue::Room::Full);
    std::map<const Catalogue::Entry*, int> counts;
    for (const MapThing& thing : deleted.back())
        if (const Catalogue::Entry* entry = catalogue.EntryOf(thing))
            ++counts[entry];
    for (const auto& [entry, count] : counts)
        if (const Catalogue::Room room = catalogue.RoomFor(*entry, count); room != Catalogue::Room::Enough)
            return catalogue.Refuse(room);

    Ref<EditorActor> first;
    for (const MapThing& thing : deleted.back()) {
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
