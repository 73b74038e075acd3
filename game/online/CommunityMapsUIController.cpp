#include "game/online/CommunityMapsUIController.h"

#include "engine/data/DataFolder.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/foundation/utilities/SafeNames.h"

namespace {

std::optional<std::string> ReadMapFile(const std::string& uid, const std::string& name) {
    const DataFolder& files = Game::Current()->files;
    const std::optional<std::string> file = MapFile(uid, name);
    return file && files.Exists(*file) ? std::optional(files.Read(*file)) : std::nullopt;
}

std::optional<WorldBuilder::World> ReadWorld(const std::string& uid) {
    try {
        if (const std::optional<std::string> text = ReadMapFile(uid, uid + ".txt"))
            return WorldBuilder::World::LoadFromJSON(*text);
    } catch (const std::exception& error) {
        LogWarning("The map " + uid + " is damaged: " + error.what());
    }
    return std::nullopt;
}

}  // namespace

MapDownload CommunityMapsUIController::LoadMapData(const std::string& uid) {
    current.work.Stop();
    current = {};
    current.work = Start(LoadMapDataRequest(uid, current));
    return current;
}

Routine CommunityMapsUIController::LoadMapDataRequest(std::string uid, MapDownload download) {
    co_await NextFrame();
    const std::optional<WorldBuilder::World> world = ReadWorld(uid);
    *download.outcome = world ? MapDownload::Outcome::Arrived : MapDownload::Outcome::Failed;
    if (!world)
        co_return;
    thisWorld = *world;
    levelAssetsDownloaded.Raise();
}

std::shared_ptr<const Image> CommunityMapsUIController::GetCommunityMapImage(const std::string& uid) {
    const std::optional<WorldBuilder::World> world = ReadWorld(uid);
    if (!world)
        return nullptr;
    try {
        if (const std::optional<std::string> bytes = ReadMapFile(uid, world->terrain.thumbnailFileName))
            return std::make_shared<Image>(Image::DecodeAtMost(*bytes, "The thumbnail of the map " + uid,
                                                               CoreUtils::LongestForeignSide));
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
    return nullptr;
}
