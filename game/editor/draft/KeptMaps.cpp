/*
 * Chooses the id under which a host's map is kept here: that of the copy kept before, if it may be
 * replaced, or else a new one. NoteKept writes down id and version, and IdToKeep reads them back
 * the next time.
 */
#include "game/editor/draft/KeptMaps.h"

#include <vector>

#include "engine/text/Guid.h"
#include "engine/text/Strings.h"
#include "game/editor/draft/LostWork.h"
#include "game/editor/draft/MapNotes.h"
#include "game/editor/ground/SavedGround.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/world/map/MapFolder.h"

namespace {

/// By the host's id: its own, and the version in which it was kept, with a blank between them.
constexpr MapNotes keptMaps{"KeptMaps"};

// If version 3 was noted and the map is now at 4, it doesn't give way. The ground is read last,
// only when the other checks have passed.
bool GivesWay(const std::string& uid, const std::string& version, const WholeMap& next) {
    const std::optional<MapRecords::World> map = Contains(OwnMaps(), uid) ? FindMap(uid) : std::nullopt;
    return map && map->status == 0 && std::to_string(map->version) == version &&
           !HasLostWork({*map, ReadGround(*map)}, next);
}

}  // namespace

std::string IdToKeep(const WholeMap& mapOfHost) {
    const std::vector<std::string> words = Split(keptMaps.Read(mapOfHost.record.UID).value_or(""), ' ');
    return words.size() == 2 && GivesWay(words[0], words[1], mapOfHost) ? words[0] : NewGuid();
}

void NoteKept(const std::string& uidOfHost, const std::string& uid, int version) {
    if (IsMapId(uidOfHost))
        keptMaps.Write(uidOfHost, uid + " " + std::to_string(version));
}
