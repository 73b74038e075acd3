#pragma once

#include <string>
#include <vector>

#include "game/world/map/MapPresentation.h"

class SceneryCost;

/// The template of a prop that maps can name; none for any other.
Ref<SceneObject> PropOfMaps(const std::string& name);

/// The part of `WorldBuilder` that creates what a map's maker has placed. A map can name the templates below
/// `content/templates/world/` that have no view, but for those of the builder itself, and the
/// `roomTemplates`. Whatever else it names is skipped.
class MapObjects : public MapPresentation {
public:
    static void Describe(ClassOf<MapObjects>& it);

    // ---- Set by the scene

    /// Holds all that each peer creates for itself.
    Ref<SceneObject> standardRoot;
    /// Templates.
    Ref<SceneObject> warpGatePrefab, mineralsPrefab, cliff1Prefab, cliff2Prefab, gatePrefab, wallPrefab,
        towerPrefab, navVolumePrefab, spawnBlockedPrefab, invisibleWallPrefab, killVolumePrefab,
        teleportPadPrefab, pathIndicatorPrefab, pathInvisibleNavmesh, pathOcclusionVolume,
        pathOcclusionTrigger;
    /// Elsewhere they stand out of reach, and one could walk and shoot through them.
    std::vector<std::string> solidOnMaps;
    /// What a map's network actors may name by their id, which ends in "_Addr".
    std::vector<std::string> roomTemplates;

    /// The template of which a match makes this thing. None for a mere place, and for what the game doesn't
    /// know.
    Ref<SceneObject> MadeOf(const WorldActor& thing) const;
    /// What that takes.
    void AddTo(SceneryCost& cost, const WorldActor& thing) const;
    /// What a room object of a map is created with: id, whether it is neutral, team, parameters, scale.
    static ValueList CreateInstantiationData(const WorldActor& actor);

protected:
    /// Its standard actors, or the scenery of its bundle. Throws `MapRefused` when that is damaged, or more
    /// than can be built.
    void PlaceProps();
    /// As the master. Returns what is to be protected, in that mode.
    Ref<SceneObject> CreateRoomObjects() const;

private:
    void PlaceProp(const WorldActor& actor, SceneObject& original);
    /// None for what the game doesn't know.
    Ref<SceneObject> OriginalOf(const WorldActor& actor) const;
    Ref<SceneObject> OwnTemplate(const WorldActor& actor) const;
    bool IsSolid(const WorldActor& actor) const;
    /// What the master is about to create.
    void AddRoomObjects(SceneryCost& cost) const;
    std::string BaseTemplate() const;
    /// Returns the stage's main base.
    Ref<SceneObject> CreateObjectsOf(const WorldStage& stage, int number) const;
    void CreateNetworkActors() const;
    std::string RoomTemplateOf(const WorldActor& actor) const;
};
