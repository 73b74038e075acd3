/*
 * Remembers, in the saved settings, which map of this player is the copy of which host's map.
 * IdToKeep looks that up and gives the same id again while the copy is as it was noted; NoteKept
 * is to be called once the copy is saved.
 */
#include "game/editor/KeptMaps.h"

#include <algorithm>
#include <vector>

#include "engine/text/Guid.h"
#include "engine/text/Strings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/world/map/MapFolder.h"

namespace {

/// Of each the host's id, its own, and the version in which it was kept, with blanks between them.
constexpr const char* KeptMapsPrefKey = "KeptMaps";

std::vector<std::string> ReadKept() {
    std::vector<std::string> notes;
    Saved::Read(KeptMapsPrefKey, notes);
    return notes;
}

// FindMap is asked only for ids among the player's own maps.
bool IsAsKept(const std::string& uid, const std::string& version) {
    const std::optional<MapRecords::World> map = Contains(OwnMaps(), uid) ? FindMap(uid) : std::nullopt;
    return map && map->status == 0 && std::to_string(map->version) == version;
}

}  // namespace

std::string IdToKeep(const std::string& uidOfHost) {
    // After the note "H C 4" the host's map H yields C while C is at version 4 with status 0. At
    // version 5 a new id is made, and C stays untouched.
    for (const std::string& note : ReadKept())
        if (const std::vector<std::string> words = Split(note, ' ');
            words.size() == 3 && words[0] == uidOfHost && IsAsKept(words[1], words[2]))
            return words[1];
    return NewGuid();
}

void NoteKept(const std::string& uidOfHost, const std::string& uid, int version) {
    if (!IsMapId(uidOfHost))
        return;
    std::vector<std::string> notes = ReadKept();
    // One note for each host. The blank ends the id, so that another id beginning alike isn't
    // erased.
    std::erase_if(notes, [&](const std::string& note) { return note.starts_with(uidOfHost + " "); });
    notes.push_back(uidOfHost + " " + uid + " " + std::to_string(version));
    Saved::Write(KeptMapsPrefKey, notes);
}
