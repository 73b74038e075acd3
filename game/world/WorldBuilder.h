#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/rooms/RoomData.h"
#include "game/world/map/MapObjects.h"
#include "game/world/map/MapStages.h"

class Image;

/// Turns a map into the level that is played, on every peer. It reads the record as it is created, builds
/// what each peer has for itself in its first frame, and bakes the ways behind the loading screen. Then the
/// master creates what the room shares, and each peer wires that to the match. A map that can't be played
/// leads to the menu, which says why.
///
/// It has the rest from its bases: `MapRecords`, `MapPresentation` (`currentWorld`, ground, sky, music) and
/// `MapObjects`.
class WorldBuilder : public MapObjects {
public:
    static void Describe(ClassOf<WorldBuilder>& it);

    /// None in levels that are no map.
    static inline Instance<WorldBuilder> instance;

    /// Those of the map that is played; none in a level that is no map, or when the default is asked for.
    static const WorldGamePlayParameters* RulesOfMap(bool getDefault) {
        return getDefault || !instance ? nullptr : &instance->currentWorld.gameplayParameters;
    }

    // ---- Set by the scene

    bool loadOnStart = false;
    /// Of the map; the room's "MapUID" takes its place.
    std::string UID;
    /// A record of the content, in the place of any map's.
    TextAsset currentWorldJsonFileOverride;
    /// The menu that stands in the level until the match begins, and its button, which waits for the map.
    Ref<SceneObject> gameUI, startBtn;
    /// Of a local level: they count more than the record.
    Ref<SceneObject> defaultStartPoint;
    std::vector<Ref<StageConfig>> defaultStages;

    // ---- For the map page

    /// In the place of the map's own picture; and the metres from its middle, "WorldOrigin", to its edge.
    std::shared_ptr<const Image> minimapOverride;
    float minimapReach = 90;
    /// Null when there is none.
    std::shared_ptr<const Image> Minimap() const;

    // ---- On every peer

    /// The map stands in the level, with its ways and all that the room shares.
    bool worldLoaded = false;
    /// As `MapOfRoom` named the map when this peer read it; of a local level it is empty.
    ValueTable mapOfRoom;
    Event<> OnMapCreatedEvent;
    /// This copy of the map is a draft, and the web service isn't known to have just the same.
    bool isDraft = false;

    /// After the difficulty has changed.
    void RefreshWaves() const { stages.GiveWaves(currentWorld); }

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    void ReadRecord();
    void ReadMapOfRoom();
    void KeepMapOfRoom();
    Routine Open();
    /// The map can't be played.
    void TurnBack() const;
    /// False when the map is refused.
    bool BuildWorld();
    void PlaceMenu();
    /// With `mapOfRoom` as the master has it.
    void MapPopulated(Ref<SceneObject> toProtect, const ValueTable& map);
    void UpdateGOReferences();
    void NotifyWorldReady();

    MapStages stages;
    /// The key of the text that says why it can't be played.
    std::string refusal;
    bool isBuilt = false, isPopulated = false;
    Ref<SceneObject> protectedActor;
};
