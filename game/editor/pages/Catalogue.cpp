#include "game/editor/pages/Catalogue.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/editor/MapDraft.h"
#include "game/editor/things/EditorActor.h"
#include "game/foundation/utilities/FindIn.h"

void Catalogue::Entry::Describe(ClassOf<Entry>& it) {
    it.Field("id", &Entry::id);
    it.Field("title", &Entry::title);
    it.Field("theme", &Entry::theme);
    it.Field("biome", &Entry::biome);
    it.Field("kind", &Entry::kind);
    it.Field("isCommon", &Entry::isCommon);
    it.Field("triangles", &Entry::triangles);
    it.Field("most", &Entry::most);
    it.Field("modes", &Entry::modes);
    it.Field("thing", &Entry::thing);
}

void Catalogue::Describe(ClassOf<Catalogue>& it) {
    it.Field("entries", &Catalogue::entries);
}

const Catalogue::Entry* Catalogue::Find(const std::string& id) const {
    const auto found = std::ranges::find(entries, id, &Entry::id);
    return found == entries.end() ? nullptr : &*found;
}

const Catalogue::Entry* Catalogue::EntryOf(const MapThing& thing) const {
    const auto isCopy = [&](const Entry& entry) {
        return entry.thing.list == thing.list && entry.thing.actor.Type == thing.actor.Type &&
               entry.thing.actor.AddressableId == thing.actor.AddressableId;
    };
    const auto found = std::ranges::find_if(entries, isCopy);
    return found == entries.end() ? nullptr : &*found;
}

bool Catalogue::IsOffered(const Entry& entry) const {
    const MapRecords::World& map = MapDraft::instance->Map();
    const std::string biome = map.environment.biome.empty() ? "Desert" : map.environment.biome;
    return (entry.biome.empty() || entry.biome == biome) &&
           (entry.modes.empty() || Contains(entry.modes, map.mainGameMode));
}

// ---- What lies in the land

Catalogue::Counts Catalogue::Count() const {
    Counts counts;
    for (const Ref<EditorActor>& actor : FindAll<EditorActor>()) {
        ++counts.things;
        if (const Entry* entry = EntryOf(actor->Thing()))
            counts.triangles += entry->triangles;
    }
    return counts;
}

int Catalogue::Count(const Entry& entry) const {
    return int(std::ranges::count_if(FindAll<EditorActor>(), [&](const Ref<EditorActor>& actor) {
        return EntryOf(actor->Thing()) == &entry;
    }));
}

Catalogue::Room Catalogue::RoomFor(const Entry& entry, int more) const {
    if (int(FindAll<EditorActor>().size()) + more > MostThings)
        return Room::Full;
    return entry.most > 0 && Count(entry) + more > entry.most ? Room::NoMoreOfThese : Room::Enough;
}
