/*
 * Turns the files of a map into those of a new private one: the record is rewritten for the new id
 * and player, and the other files go along unchanged.
 */
#include "game/online/maps/OwnCopy.h"

#include <nlohmann/json.hpp>

#include "engine/log/Log.h"
#include "game/foundation/user/CoreUser.h"
#include "game/world/map/MapFolder.h"

std::optional<std::string> RecordOfOwnCopy(const std::string& record, const std::string& uid) {
    // Broken JSON, a title that isn't text, and letters that aren't valid UTF-8 when written out
    // all end as none.
    try {
        nlohmann::json json = nlohmann::json::parse(record);
        json["UID"] = json["leaderBoardId"] = uid;
        json["leaderBoardKey"] = "";
        json["title"] = FreeTitle(json.value("title", ""), uid);
        json["createdBy"] = CoreUser::instance->GetNickName();
        json["status"] = 0;
        return json.dump();
    } catch (const nlohmann::json::exception& error) {
        LogWarning(error.what());
        return std::nullopt;
    }
}

void AddOtherSizes(MapParcel::ByName& files, const std::string& uid) {
    for (const char* name : OtherSizes::Files)
        if (const auto bytes = ReadMapFile(uid, name, MapLimits::PictureBytes))
            files[name] = *bytes;
}

MapParcel::ByName FilesOfOwnCopy(const MapRecords::World& map, const std::string& uid) {
    MapParcel::ByName files = MapParcel::FilesHere(map);
    // A missing record is empty here, which doesn't parse, so it leads to the throw as well.
    const std::optional<std::string> record = RecordOfOwnCopy(files[map.UID + ".txt"], uid);
    if (!record)
        throw std::runtime_error("The map \"" + map.UID + "\" can't be copied");
    AddOtherSizes(files, map.UID);
    // Otherwise the copy would carry the original's record beside its own.
    files.erase(map.UID + ".txt");
    files[uid + ".txt"] = *record;
    return files;
}
