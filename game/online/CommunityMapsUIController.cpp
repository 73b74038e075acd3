/*
 * Reads maps and their thumbnails by id, and turns a refused map into an empty result instead of
 * an exception. A new load stops the one before it, and reports through the outcome and an event.
 */
#include "game/online/CommunityMapsUIController.h"

#include "game/world/map/MapFolder.h"

namespace {

std::optional<WorldBuilder::World> ReadWorld(const std::string& uid) {
    try {
        return ReadMap(uid);
    } catch (const MapRefused&) {
        return std::nullopt;
    }
}

}  // namespace

MapDownload CommunityMapsUIController::LoadMapData(const std::string& uid) {
    current.work.Stop();
    current = {};
    // The routine's copy is made before `work` is set, but shares the outcome through its pointer.
    // A stopped download keeps its own outcome, at None.
    current.work = Start(LoadMapDataRequest(uid, current));
    return current;
}

Routine CommunityMapsUIController::LoadMapDataRequest(std::string uid, MapDownload download) {
    co_await NextFrame();
    const std::optional<WorldBuilder::World> world = ReadWorld(uid);
    *download.outcome = world ? MapDownload::Outcome::Arrived : MapDownload::Outcome::Failed;
    if (!world)
        co_return;
    // Stored before the event is raised, so that listeners find the new map here.
    thisWorld = *world;
    levelAssetsDownloaded.Raise();
}

std::shared_ptr<const Image> CommunityMapsUIController::GetCommunityMapImage(const std::string& uid) {
    const std::optional<WorldBuilder::World> world = ReadWorld(uid);
    if (!world)
        return nullptr;
    try {
        return ReadMapPicture(uid, world->terrain.thumbnailFileName);
    } catch (const MapRefused&) {
        return nullptr;
    }
}
