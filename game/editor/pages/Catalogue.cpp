/*
 * Turns the entries that a template lists into lookups by id and by kind, and answers from them
 * what a thing of a map is, how it is named and pictured, and whether the land takes more.
 * OnCreated fills both lookups with pointers into `entries`, so that list must not grow or be
 * reordered afterwards. EntryOf joins the two lookups, and names, looks and counts of things go
 * through it. What is offered and what fits is worked out at each call from the open map and the
 * EditorActors in the scene, so changes to the land need not be reported here.
 */
#include "game/editor/pages/Catalogue.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "engine/content/Templates.h"
#include "engine/objects/Find.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/things/EditorActor.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/SceneryCost.h"

namespace {

// Places have no type of their own, so the name of their list stands in for it. `marks` is filled
// and searched with this same key, and TitleOf uses it as a text key.
std::string KindOf(const MapThing& thing) {
    return thing.actor.Type.empty() ? std::string(NameOf(thing.list)) : thing.actor.Type;
}

}  // namespace

// `number` isn't among the fields, since NumberNamesakes works it out after loading.
void Catalogue::Entry::Describe(ClassOf<Entry>& it) {
    it.Field("id", &Entry::id);
    it.Field("title", &Entry::title);
    it.Field("about", &Entry::about);
    it.Field("aboutAmongRivals", &Entry::aboutAmongRivals);
    it.Field("theme", &Entry::theme);
    it.Field("biome", &Entry::biome);
    it.Field("kind", &Entry::kind);
    it.Field("isCommon", &Entry::isCommon);
    it.Field("isOffered", &Entry::isOffered);
    it.Field("triangles", &Entry::triangles);
    it.Field("most", &Entry::most);
    it.Field("modes", &Entry::modes);
    it.Field("look", &Entry::look);
    it.Field("picture", &Entry::picture);
    it.Field("thing", &Entry::thing);
}

std::string Catalogue::Entry::Name() const {
    const std::string name = LocalizationManager::GetText(title);
    return number > 0 ? name + " " + std::to_string(number) : name;
}

void Catalogue::Sheet::Describe(ClassOf<Sheet>& it) {
    it.Field("picture", &Sheet::picture);
    it.Field("columns", &Sheet::columns);
    it.Field("rows", &Sheet::rows);
}

void Catalogue::Describe(ClassOf<Catalogue>& it) {
    it.Field("entries", &Catalogue::entries);
    it.Field("sheet", &Catalogue::sheet);
}

void Catalogue::OnCreated() {
    instance = *this;
    for (Entry& entry : entries) {
        MapRecords::WorldActor& actor = entry.thing.actor;
        actor.AddressableId = entry.id;
        // A scale of zero counts as not set; left as it is, new things would have no size.
        if (actor.Scale == Vector3::Zero)
            actor.Scale = Vector3::One;
        // Without a look the entry is a prop, its own template: it becomes addressable and
        // neutral. The rest can be found by kind as well as by id.
        if (entry.look.empty()) {
            actor.isAddressable = actor.isNeutral = true;
            actor.Type = "Prop";
        } else {
            // The first entry of a kind stays, so the order of the catalogue decides which one
            // stands for things without a known id.
            marks.try_emplace(KindOf(entry.thing), &entry);
        }
        byId[entry.id] = &entry;
    }
    NumberNamesakes();
}

// Three offered entries with the same theme, biome and title get 1, 2 and 3 in the order of the
// catalogue. One without namesakes keeps 0, and so do those that aren't offered.
void Catalogue::NumberNamesakes() {
    std::map<std::tuple<Theme, std::string, std::string>, std::vector<Entry*>> namesakes;
    for (Entry& entry : entries)
        if (entry.isOffered)
            namesakes[{entry.theme, entry.biome, entry.title}].push_back(&entry);
    for (const auto& [shared, all] : namesakes)
        for (std::size_t i = 0; all.size() > 1 && i < all.size(); ++i)
            all[i]->number = int(i) + 1;
}

// Rows of the sheet count from the top, but parts of a picture from the bottom, so the row is
// turned over. With 4 columns and 3 rows, picture 5 is in row 1 and column 1, and its low corner
// is at 1/4 and 1/3. Neither count may be 0.
void Catalogue::ShowPicture(const Entry& entry, Picture& picture) const {
    const Vector2 size{1 / float(sheet.columns), 1 / float(sheet.rows)};
    const int row = entry.picture / sheet.columns, column = entry.picture % sheet.columns;
    const Vector2 low{size.x * float(column), size.y * float(sheet.rows - 1 - row)};
    picture.SetPicture(sheet.picture.name);
    picture.SetPart({low, low + size});
}

const Catalogue::Entry* Catalogue::Find(const std::string& id) const {
    const auto found = byId.find(id);
    return found == byId.end() ? nullptr : found->second;
}

// A mode that isn't known gives the plain text, as does an entry without one for rivals.
std::string Catalogue::AboutOf(const Entry& entry) {
    const ModeTraits* mode = ModeCalled(MapDraft::instance->Map().mainGameMode);
    const bool isAmongRivals = mode && mode->IsVersus() && !entry.aboutAmongRivals.empty();
    return isAmongRivals ? entry.aboutAmongRivals : entry.about;
}

// The id goes first. A prop with an unknown id gets none at all, rather than being taken for a
// mark of the same kind.
const Catalogue::Entry* Catalogue::EntryOf(const MapThing& thing) const {
    if (const Entry* named = Find(thing.actor.AddressableId))
        return named;
    const auto mark = thing.actor.isAddressable ? marks.end() : marks.find(KindOf(thing));
    return mark == marks.end() ? nullptr : mark->second;
}

// Pairs compare by triangles first and by name on a tie. The start of -1 loses even to a thing
// without an entry, which counts as 0. No things give an empty text.
std::string Catalogue::TitleOf(const std::vector<MapThing>& things) const {
    std::pair<int, std::string> most{-1, ""};
    for (const MapThing& thing : things) {
        const Entry* entry = EntryOf(thing);
        most = std::max(most, {entry ? entry->triangles : 0,
                               entry ? entry->Name() : LocalizationManager::GetText(KindOf(thing))});
    }
    return things.size() > 1 ? most.second + " + " + std::to_string(things.size() - 1) : most.second;
}

Ref<SceneObject> Catalogue::LookOf(const MapThing& thing) const {
    if (thing.actor.isAddressable)
        return PropOfMaps(thing.actor.AddressableId);
    const Entry* entry = EntryOf(thing);
    return entry ? Template(entry->look) : nullptr;
}

bool Catalogue::IsOffered(const Entry& entry) const {
    const MapRecords::World& map = MapDraft::instance->Map();
    // A map that names no biome counts as desert, so entries for the desert are offered there too.
    const std::string biome = map.environment.biome.empty() ? "Desert" : map.environment.biome;
    // Elsewhere no match has one.
    const bool isAllowed =
        entry.thing.actor.Type != "AlienArtifact" || map.gameplayParameters.artifactsEnabled;
    return entry.isOffered && isAllowed && (entry.biome.empty() || entry.biome == biome) &&
           (entry.modes.empty() || Contains(entry.modes, map.mainGameMode));
}

std::vector<Catalogue::Theme> Catalogue::Themes() const {
    std::vector<Theme> themes;
    for (const Entry& entry : entries)
        if (IsOffered(entry) && !Contains(themes, entry.theme))
            themes.push_back(entry.theme);
    return themes;
}

// ---- What lies in the land

Catalogue::Counts Catalogue::Count() const {
    Counts counts;
    for (const Ref<EditorActor>& actor : FindAll<EditorActor>()) {
        ++counts.things;
        // What has no entry still takes up a place among the things, but adds no triangles.
        if (const Entry* entry = EntryOf(actor->Thing()))
            counts.triangles += entry->triangles;
    }
    return counts;
}

// Entries are compared by address, so a copy of one would count nothing.
int Catalogue::Count(const Entry& entry) const {
    return int(std::ranges::count_if(FindAll<EditorActor>(), [&](const Ref<EditorActor>& actor) {
        return EntryOf(actor->Thing()) == &entry;
    }));
}

Catalogue::Room Catalogue::RoomFor(const Entry& entry) const {
    return RoomFor({&entry}).front();
}

// Adds up what lies in the land, then tries the wanted ones in turn. If 3 are allowed and 2 lie
// there, two more of that entry give Enough and then NoMoreOfThese.
std::vector<Catalogue::Room> Catalogue::RoomFor(const std::vector<const Entry*>& wanted) const {
    const Ref<WorldBuilder> builder = Template("Map match")->GetBelow<WorldBuilder>(Inactive::Include);
    SceneryCost land(MapDraft::instance->Map().terrain.Limits());
    int things = 0;
    std::unordered_map<const Entry*, int> counts;
    for (const Ref<EditorActor>& actor : FindAll<EditorActor>()) {
        ++things;
        ++counts[EntryOf(actor->Thing())];
        builder->AddTo(land, actor->Thing().actor);
    }
    std::vector<Room> rooms;
    for (const Entry* entry : wanted) {
        Room& room = rooms.emplace_back(Room::Enough);
        // No entry keeps the Enough it was given and takes no room from those after it.
        if (!entry)
            continue;
        SceneryCost larger = land;
        builder->AddTo(larger, entry->thing.actor);
        // A busy land refuses just what adds works of its own; anything else may still come.
        const bool isTooMuch = larger.IsTooMuch() || (larger.works > land.works && larger.IsBusy());
        if (things >= MostThings) {
            room = Room::Full;
        } else if (isTooMuch || (entry->most > 0 && counts[entry] >= entry->most)) {
            room = Room::NoMoreOfThese;
        } else {
            // What fits is counted as if it lay there already. What is refused leaves the sums
            // alone, so a smaller one after it may still fit.
            land = larger;
            ++things;
            ++counts[entry];
        }
    }
    return rooms;
}

// The cost of scenery isn't asked here, just the two counts. With 898 things, 2 more are Enough
// and 3 are Full.
Catalogue::Room Catalogue::RoomToKeep(const Entry& entry, int more) const {
    if (int(FindAll<EditorActor>().size()) + more > MostThings)
        return Room::Full;
    return entry.most > 0 && Count(entry) + more > entry.most ? Room::NoMoreOfThese : Room::Enough;
}

// Not to be called with Enough, which would be told as NoMoreOfThese.
void Catalogue::Refuse(Room room) const {
    SayNo(room == Room::Full ? "MapIsFull" : "NoMoreOfThese");
}
