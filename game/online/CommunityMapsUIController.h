#pragma once

#include <memory>
#include <string>

#include "engine/PerGame.h"
#include "engine/data/Image.h"
#include "engine/objects/Event.h"
#include "engine/time/Routine.h"
#include "game/world/WorldBuilder.h"

/// One map on its way; a routine can wait for it. It is done without having arrived or failed when another
/// one has taken its place.
class MapDownload {
public:
    bool IsDone() const { return work.IsDone(); }
    bool HasArrived() const { return *outcome == Outcome::Arrived; }
    bool HasFailed() const { return *outcome == Outcome::Failed; }

private:
    friend class CommunityMapsUIController;
    enum class Outcome { None, Arrived, Failed };

    std::shared_ptr<Outcome> outcome = std::make_shared<Outcome>();
    RoutineHandle work;
};

/// Gets the maps that players have made. So far it finds only those that lie in the data folder, as
/// "<id>/<id>.txt"; nothing is fetched from the web.
class CommunityMapsUIController : public Component {
public:
    static void Describe(ClassOf<CommunityMapsUIController>&) {}

    static inline Instance<CommunityMapsUIController> instance;

    /// One at a time. The id may come from anybody.
    MapDownload LoadMapData(const std::string& uid);
    /// The map's thumbnail; a null pointer unless it is on this device, and whole.
    static std::shared_ptr<const Image> GetCommunityMapImage(const std::string& uid);

    /// The map that has arrived last.
    WorldBuilder::World thisWorld;
    Event<> levelAssetsDownloaded;

private:
    void OnCreated() override { instance = *this; }

    Routine LoadMapDataRequest(std::string uid, MapDownload download);

    MapDownload current;
};
