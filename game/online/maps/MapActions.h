#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/PerGame.h"
#include "engine/data/Image.h"
#include "engine/objects/Component.h"
#include "engine/time/Routine.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/maps/MapList.h"

/// What one does with a map of a list, and what the player is told meanwhile. One thing at a time: what is
/// asked for before the last is done is left out.
class MapActions : public Component {
public:
    static void Describe(ClassOf<MapActions>&) {}

    static inline Instance<MapActions> instance;

    using Thumbnail = std::shared_ptr<const Image>;

    /// `then` follows once the map is on this device, as `CommunityMapsUIController::thisWorld`. A published
    /// one comes as all others play it, though its maker may have gone on with it.
    void GetToPlay(const wsMapInfo& map, const Thumbnail& picture, std::function<void()> then);
    /// Opens one of the player's own in the editor.
    void Edit(const wsMapInfo& map, const Thumbnail& picture);
    /// Makes a private one of the player's own of it. `then` gets its id.
    void Copy(const wsMapInfo& map, const Thumbnail& picture, std::function<void(const std::string&)> then);
    /// One of the player's own: asks first, and the web service has to agree.
    void Delete(const wsMapInfo& map, std::function<void()> then);

private:
    void OnCreated() override { instance = *this; }

    void Get(const wsMapInfo& map, const Thumbnail& picture, bool isToPlay, std::function<void()> then);
    Routine Follow(MapDownload download, std::function<void()> then);
    Routine DeleteEverywhere(std::string uid, std::function<void()> then);

    RoutineHandle work;
};
