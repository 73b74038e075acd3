/*
 * Prepares a private copy of a map and returns the work that saves it. The id and the files at
 * hand are settled at once; the returned function looks up the titles of the other maps, finds a
 * free one, asks for the news and hands everything to `place`. The id is noted per map, so the
 * next copy replaces this one while it is untouched.
 */
#include "game/editor/draft/BeforeGuests.h"

#include <optional>
#include <utility>
#include <vector>

#include "engine/text/Guid.h"
#include "game/editor/draft/MapNotes.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/online/maps/MapParcel.h"
#include "game/online/maps/OwnCopy.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapSearch.h"

namespace {

/// By the id of the map, that of its copy.
constexpr MapNotes beforeFirst{"MapsBeforeFirstGuests"}, beforeLast{"MapsBeforeLastGuests"};

/// Of all copies. Whoever goes on with one counts it up.
constexpr int FirstVersion = 1;

// With any other version the copy no longer gives way: CopyBeforeGuests takes a new id, and the
// old copy stays.
bool IsAsCopied(const std::string& uid) {
    const auto map = Contains(OwnMaps(), uid) && !WasUploaded(uid) ? FindMap(uid) : std::nullopt;
    return map && map->version == FirstVersion && map->status == 0;
}

}  // namespace

std::function<void()> CopyBeforeGuests(const MapRecords::World& map, std::function<FilesOfMap()> news,
                                       bool areFirst) {
    const MapNotes& notes = areFirst ? beforeFirst : beforeLast;
    std::string uid = notes.Read(map.UID).value_or("");
    if (!IsAsCopied(uid))
        uid = NewGuid();
    // First, or a crash in between would leave one more copy each time.
    notes.Write(map.UID, uid);

    std::vector<std::function<std::optional<MapRecords::World>()>> others;
    // The copy that is about to be replaced is left out, so its title doesn't count as taken.
    for (const std::string& other : OwnMaps())
        if (other != uid)
            others.push_back(SearchForMap(other));
    FilesOfMap files = MapParcel::FilesHere(map);
    AddOtherSizes(files, map.UID);
    files.erase(map.UID + ".txt");
    return [=, place = PlaceForOwnMap(uid)]() mutable {
        std::vector<std::string> taken{map.title};
        for (const auto& search : others)
            if (const std::optional<MapRecords::World> other = search())
                taken.push_back(other->title);
        MapRecords::World copy = map;
        while (Contains(taken, copy.title))
            copy.title = NextTitle(copy.title);
        copy.UID = copy.leaderBoardId = uid;
        copy.leaderBoardKey = uid.substr(0, 10);
        copy.version = FirstVersion;
        copy.status = 0;
        // These replace files of the same name gathered above. The record is written after them,
        // so none of them can replace it.
        for (auto& [name, bytes] : news())
            files[name] = std::move(bytes);
        files[uid + ".txt"] = MapRecords::World::ToJSON(copy);
        place(files);
    };
}
