#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/world/map/MapRecords.h"

class StageConfig;

/// The stages of a map as objects of the scene, and what the match is told of them. Each peer has its own.
class MapStages {
public:
    /// Keeps the modes from their first frames, since these need the bases.
    void HoldModes();
    /// With their points and lanes; those of `local` stages of the scene take the place of the map's.
    void Build(const MapRecords::World& map, const std::vector<Ref<StageConfig>>& local);
    /// Again whenever the difficulty changes.
    void GiveWaves(const MapRecords::World& map) const;
    /// When the room's objects are there: hands them to stages, director and mode, and lets the mode begin.
    void Wire(const MapRecords::World& map, Ref<SceneObject> protectedActor);

private:
    void WireMode(const MapRecords::World& map, Ref<SceneObject> protectedActor) const;

    std::vector<Ref<StageConfig>> stages;
    /// Of each stage, those that have arrived.
    std::vector<std::vector<Ref<SceneObject>>> targets;
    std::vector<Ref<Component>> heldModes;
};
