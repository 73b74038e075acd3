#include "game/editor/draft/OldPhotos.h"

#include <string>

#include "engine/text/NumberText.h"
#include "game/editor/draft/MapNotes.h"

namespace {

/// The last version that was saved without new ones.
constexpr MapNotes oldPhotos{"MapsWithOldPhotos"};

}  // namespace

void NoteOldPhotos(const MapRecords::World& map) {
    oldPhotos.Write(map.UID, std::to_string(map.version));
}

bool HasOldPhotos(const MapRecords::World& map) {
    const std::optional<std::string> version = oldPhotos.Read(map.UID);
    // That version may never have reached the disk.
    return version && map.version <= ReadInt(*version).value_or(0);
}
