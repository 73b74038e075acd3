/*
 * Keeps the copies of maps that came for rooms within a limit on the disk. `KeepMapOfRoom` takes
 * the mark away, and with it the folder drops out of the search. The function from
 * `SearchForOldMapsOfRooms` goes through the data folder and names what lies beyond the limit, but
 * deletes nothing itself.
 */
#include "game/world/map/MapsOfRooms.h"

#include <algorithm>
#include <cstdint>
#include <filesystem>

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/log/Log.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/foundation/utilities/SafeNames.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/OwnMaps.h"

namespace {

namespace disk = std::filesystem;

/// Most maps have less than one.
constexpr std::uintmax_t MostMegabytes = 1024;

struct KeptMap {
    disk::file_time_type time;
    std::string folder;
    std::uintmax_t bytes = 0;
};

// Counts the files right in the folder, not those of folders below it. A file whose size can't be
// read adds nothing.
std::uintmax_t BytesIn(const disk::path& folder) {
    std::uintmax_t bytes = 0;
    std::error_code error;
    for (const disk::directory_entry& file : disk::directory_iterator(folder, error))
        if (const std::uintmax_t size = file.file_size(error); !error)
            bytes += size;
    return bytes;
}

}  // namespace

void KeepMapOfRoom(const std::string& uid) {
    // The id becomes part of a path, so nothing else gets further.
    if (!IsMapId(uid))
        return;
    try {
        // For the id `vale` these are the marks in `vale` and in `vale.other`, the copy beside it.
        for (const char* ending : {"", BesideEnding})
            Game::Current()->files.Delete(uid + ending + "/" + ForRoomMark);
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
}

std::function<std::vector<std::string>()> SearchForOldMapsOfRooms(const std::vector<std::string>& kept) {
    // List and path are stored in the function, since it may run after this call has returned and
    // apart from the current game.
    return [kept, data = Game::Current()->files.PathOf("")] {
        std::vector<KeptMap> all;
        // What another copy of the game deletes just now is gone, too.
        std::error_code error;
        for (const disk::directory_entry& folder : disk::directory_iterator(data, error)) {
            const std::string name = folder.path().filename().string();
            // The age is that of the mark, not of the folder. A folder without a mark gives an
            // error here and is left out.
            const disk::file_time_type time = disk::last_write_time(folder.path() / ForRoomMark, error);
            // The name is cut at its first point, so a kept `vale` also protects `vale.other`.
            if (!error && !disk::exists(folder.path() / OwnMapMark, error) &&
                !Contains(kept, name.substr(0, name.find('.'))))
                all.push_back({time, name, BytesIn(folder.path())});
        }
        // Newest first, so that the oldest are the ones beyond the limit.
        std::ranges::sort(all, std::greater(), &KeptMap::time);
        std::uintmax_t sum = 0;
        std::vector<std::string> old;
        // With copies of 600, 300 and 200 megabytes the sum grows to 600, 900 and 1100, so the
        // third goes, and so does whatever is older. A newest copy that is larger than the limit
        // goes as well.
        for (const KeptMap& map : all)
            if ((sum += map.bytes) > MostMegabytes << 20)
                old.push_back(map.folder);
        return old;
    };
}
