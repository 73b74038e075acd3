#include "game/editor/OldPhotos.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/text/NumberText.h"
#include "game/foundation/settings/Saved.h"

namespace {

/// Of each map its id and the version, with a blank between them.
constexpr const char* OldPhotosPrefKey = "MapsWithOldPhotos";

std::vector<std::string> ReadNotes() {
    std::vector<std::string> notes;
    Saved::Read(OldPhotosPrefKey, notes);
    return notes;
}

}  // namespace

void NoteOldPhotos(const MapRecords::World& map) {
    std::vector<std::string> notes = ReadNotes();
    std::erase_if(notes, [&](const std::string& note) { return note.starts_with(map.UID + " "); });
    notes.push_back(map.UID + " " + std::to_string(map.version));
    Saved::Write(OldPhotosPrefKey, notes);
}

bool HasOldPhotos(const MapRecords::World& map) {
    return std::ranges::any_of(ReadNotes(), [&](const std::string& note) {
        // That version may never have reached the disk.
        return note.starts_with(map.UID + " ") &&
               map.version <= ReadInt(note.substr(map.UID.size() + 1)).value_or(0);
    });
}
