/*
 * Mirrors a folder of map folders into the database through a `MapStore`. `Update` compares the
 * newest file time in each map folder with what `seen` holds, hands new and changed folders to
 * `Take`, then sets the status of maps whose folder is gone to 0. `Take` checks a record and
 * stores it with its pictures.
 */
#include "server/web/maps/PublishedMaps.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/text/NumberText.h"
#include "server/web/maps/MapHead.h"
#include "server/web/maps/MapLists.h"

namespace fs = std::filesystem;

namespace {

std::string ReadWhole(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw std::runtime_error("there is no " + path.filename().string());
    return {std::istreambuf_iterator<char>(file), {}};
}

/// Where the record names each picture.
const std::map<std::string, const char*> PictureFields{
    {"minimap", "terrain.miniMapFileName"},       {"thumbnail", "terrain.thumbnailFileName"},
    {"heightmapl", "terrain.heightMapFileNameL"}, {"heightmapr", "terrain.heightMapFileNameR"},
    {"splatmapl", "terrain.splatMapFileNameL"},   {"splatmapr", "terrain.splatMapFileNameR"},
    {"shadowmapl", "terrain.shadowMapFileNameL"}, {"shadowmapr", "terrain.shadowMapFileNameR"}};

}  // namespace

PublishedMaps::PublishedMaps(Database& database, MapStore& store, std::string folder)
    : database(database), store(store), folder(std::move(folder)) {
    // `nextLook` is still 0, so this look is not skipped; the next one comes once `now` has
    // reached 10.
    Update(0);
}

void PublishedMaps::Update(double now) {
    constexpr double Pause = 10;
    if (now < nextLook)
        return;
    nextLook = now + Pause;
    std::error_code missing;
    Times found;
    for (const fs::directory_entry& map : fs::directory_iterator(folder, missing)) {
        if (!map.is_directory(missing))
            continue;
        // Starting from the earliest time keeps a folder without files in `found` too.
        fs::file_time_type& newest =
            found.emplace(map.path().filename(), fs::file_time_type::min()).first->second;
        for (const fs::directory_entry& file : fs::directory_iterator(map.path(), missing))
            newest = std::max(newest, file.last_write_time(missing));
    }
    // An unset `seen` differs even from an empty `found`, so the first look goes on to the update
    // below.
    if (found == seen)
        return;

    const Times before = seen.value_or(Times());
    for (const auto& [id, time] : found)
        if (const auto known = before.find(id); known == before.end() || known->second != time)
            try {
                Take(id);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "The map %s is not published: %s\n", (folder / id).c_str(),
                             error.what());
            }
    nlohmann::json ids = nlohmann::json::array();
    for (const auto& [id, time] : found)
        ids.push_back(id);
    // One JSON list stands for any number of ids. Bytes that are not UTF-8 are replaced, since
    // `dump` would otherwise throw on such a folder name.
    database.Run("UPDATE maps SET status = 0 WHERE player = 0 AND id NOT IN (SELECT value FROM json_each(?))",
                 {ids.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace)});
    // Faulty maps are in here as well, so they are not tried or reported again until their time
    // changes.
    seen = std::move(found);
}

void PublishedMaps::Take(const std::string& id) {
    const std::string record = ReadWhole(folder / id / (id + ".txt"));
    const std::optional<MapHead> head = MapHead::Read(record);
    // Folder, file name and UID must all agree. Throwing here, before the entry is touched, leaves
    // the last good version in place.
    if (!head || !MapStore::IsId(id) || (*head)["UID"] != id || !MapLists::IsMode((*head)["mainGameMode"]))
        throw std::runtime_error("its record is damaged, or belongs to another folder");

    MapStore::Parts parts{{MapStore::Record, store.files.Keep(record)}};
    // Pictures are optional: one that is not named or not there is left out. Directories in the
    // name are dropped, so "a/b.png" is sought as "b.png" beside the record.
    for (const auto& [part, field] : PictureFields)
        if (const fs::path name = (*head)[field]; !name.empty() && fs::exists(folder / id / name.filename()))
            parts[part] = store.files.Keep(ReadWhole(folder / id / name.filename()));
    // After a restart every folder comes through here again, and those unchanged end here. Status
    // 0 does not, so a map whose folder has come back is listed again.
    const std::optional<MapEntry> kept = store.Find(id);
    if (kept && kept->player == MapStore::Makers && kept->status > 0 && store.PartsOf(id) == parts)
        return;
    database.AllOrNothing([&] {
        store.DropParts(id);
        store.Put({.id = id,
                   .player = MapStore::Makers,
                   .author = (*head)["createdBy"],
                   .title = (*head)["title"],
                   .description = (*head)["description"],
                   .mode = (*head)["mainGameMode"],
                   .difficulty = (*head)["mainDifficulty"],
                   .editorVersion = (*head)["editorVersion"],
                   .biome = (*head)["environment.biome"],
                   .status = std::max<int>(ReadInt((*head)["status"]).value_or(0), MapEntry::Published),
                   .version = ReadInt((*head)["version"]).value_or(0),
                   .hasSeveralDifficulties = (*head)["supportsMultipleDifficulties"] != "0"},
                  parts);
    });
}
