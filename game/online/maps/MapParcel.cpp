/*
 * Gathers the files of one map, either from the web service or from this device. The caller asks
 * for the record first and builds a parcel from it, which at once sends a request for each
 * picture. IsDone and Progress look at those requests, and Files turns their replies into one
 * table. Both ways share one list of pictures, so their tables are keyed alike, by file name.
 */
#include "game/online/maps/MapParcel.h"

#include <algorithm>

#include "game/foundation/utilities/SafeNames.h"
#include "game/online/service/ServicePaths.h"
#include "game/world/map/MapFolder.h"

namespace {

/// No picture may take the record's place.
std::vector<std::pair<const char*, std::string>> PicturesBeside(const MapRecords::WorldTerrain& terrain,
                                                                const std::string& recordName) {
    std::vector<std::pair<const char*, std::string>> pictures{
        {"minimap", terrain.miniMapFileName},       {"heightmapr", terrain.heightMapFileNameR},
        {"heightmapl", terrain.heightMapFileNameL}, {"splatmapr", terrain.splatMapFileNameR},
        {"splatmapl", terrain.splatMapFileNameL},   {"thumbnail", terrain.thumbnailFileName},
        {"shadowmapr", terrain.shadowMapFileNameR}, {"shadowmapl", terrain.shadowMapFileNameL}};
    // The names come out of the record, so whatever isn't a plain file name is dropped before it
    // can become a key or a path.
    std::erase_if(pictures, [&](const auto& picture) {
        return !IsFileName(picture.second) || picture.second == recordName;
    });
    return pictures;
}

}  // namespace

std::vector<std::pair<const char*, std::string>> MapParcel::PicturesOf(const MapRecords::World& map) {
    return PicturesBeside(map.terrain, map.UID + ".txt");
}

WebCall MapParcel::AskForRecord(const std::string& uid) {
    return WebApi::instance->Send(ServicePaths::Maps, {{"t", "load"}, {"mapid", uid}});
}

MapParcel::MapParcel(const std::string& uid, const std::string& record,
                     const MapRecords::WorldTerrain& terrain)
    : recordName(uid + ".txt"), record(record) {
    // Kept by file name: if two parts name the same file, both are requested and the later call
    // stays.
    for (const auto& [part, name] : PicturesBeside(terrain, recordName))
        pictures[name] =
            WebApi::instance->Send(ServicePaths::Maps, {{"t", "loadimage"}, {"mapid", uid}, {"image", part}});
}

MapParcel::ByName MapParcel::FilesHere(const MapRecords::World& map) {
    const std::string recordName = map.UID + ".txt";
    ByName files;
    if (const auto record = ReadMapFile(map.UID, recordName, MapLimits::RecordBytes))
        files[recordName] = *record;
    for (const auto& [part, name] : PicturesOf(map))
        if (const auto picture = ReadMapFile(map.UID, name, MapLimits::PictureBytes))
            files[name] = *picture;
    return files;
}

bool MapParcel::IsDone() const {
    return std::ranges::all_of(pictures, [](const auto& picture) { return picture.second.IsDone(); });
}

float MapParcel::Progress() const {
    // The record counts as a file that has come. With eight pictures still at 0 this gives 1 / 9,
    // and without pictures it is 1 at once.
    float sum = 1;
    for (const auto& [name, call] : pictures)
        sum += call.IsDone() ? 1 : call.Progress();
    return sum / static_cast<float>(pictures.size() + 1);
}

Fetched<MapParcel::ByName> MapParcel::Files() const {
    ByName files{{recordName, record}};
    std::size_t bytes = record.size();
    for (const auto& [name, call] : pictures) {
        const auto picture = FetchedText(call.Reply());
        // Only a picture that the service doesn't know is skipped. Any other problem ends the
        // whole parcel, so no half map is handed on.
        if (!picture && picture.Problem().status == ServiceProblem::Unknown)
            continue;
        if (!picture)
            return picture.Problem();
        bytes += picture->size();
        files[name] = *picture;
    }
    if (bytes > MostBytes)
        return ServiceProblem{.key = MapRefused::TooLarge};
    return files;
}
