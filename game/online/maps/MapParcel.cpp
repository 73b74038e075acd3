#include "game/online/maps/MapParcel.h"

#include <algorithm>

#include "game/foundation/utilities/SafeNames.h"
#include "game/world/map/MapFolder.h"

namespace {

constexpr const char* Path = "/Games/Api/customMaps.php";

}  // namespace

WebCall MapParcel::AskForRecord(const std::string& uid) {
    return WebApi::instance->Send(Path, {{"t", "load"}, {"mapid", uid}});
}

MapParcel::MapParcel(const std::string& uid, const std::string& record,
                     const MapRecords::WorldTerrain& terrain)
    : recordName(uid + ".txt"), record(record) {
    const std::pair<const char*, std::string> parts[]{
        {"minimap", terrain.miniMapFileName},       {"heightmapr", terrain.heightMapFileNameR},
        {"heightmapl", terrain.heightMapFileNameL}, {"splatmapr", terrain.splatMapFileNameR},
        {"splatmapl", terrain.splatMapFileNameL},   {"thumbnail", terrain.thumbnailFileName},
        {"shadowmapr", terrain.shadowMapFileNameR}, {"shadowmapl", terrain.shadowMapFileNameL}};
    for (const auto& [part, name] : parts)
        // No picture may take the record's place.
        if (IsFileName(name) && name != recordName)
            pictures[name] =
                WebApi::instance->Send(Path, {{"t", "loadimage"}, {"mapid", uid}, {"image", part}});
}

bool MapParcel::IsDone() const {
    return std::ranges::all_of(pictures, [](const auto& picture) { return picture.second.IsDone(); });
}

float MapParcel::Progress() const {
    float sum = 1;
    for (const auto& [name, call] : pictures)
        sum += call.IsDone() ? 1 : call.Progress();
    return sum / static_cast<float>(pictures.size() + 1);
}

Fetched<std::map<std::string, std::string>> MapParcel::Files() const {
    std::map<std::string, std::string> files{{recordName, record}};
    std::size_t bytes = record.size();
    for (const auto& [name, call] : pictures) {
        const auto picture = FetchedText(call.Reply());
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
