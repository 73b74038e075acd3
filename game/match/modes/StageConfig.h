#pragma once

#include <vector>

#include "game/match/waves/AttackGroup.h"
#include "game/match/waves/Wave.h"

class WalkArea;

/// One stage of a level that is played stage by stage, on the root of its section. The scene or the map sets
/// all of it, and the mode hands it to hub and director.
class StageConfig : public Component, public WaveFiles {
public:
    static void Describe(ClassOf<StageConfig>& it);

    /// What the players defend, or have to reach.
    Ref<SceneObject> mainBase;
    std::vector<Ref<SceneObject>> playerSpawnPoints, dropPoints, mineralSpots, possibleSpawnerLocations;

    /// They count where there is no file for the difficulty.
    std::vector<Wave> waves;
    std::vector<AttackGroup> attackGroups;
    bool externalSpawn = false;

    // Of a section that is added while the match runs.
    Ref<WalkArea> levelNavMesh;
    bool dynamicNavMesh = false;
    /// Its start is laid on the end of the section before.
    Ref<SceneObject> startSnapPoint, endSnapPoint;

    /// Once the section is in its place: bakes its ways behind the loading screen, if it has none yet.
    void InitLevel();
    /// Only those that can be played.
    std::vector<Wave> GetWavesByDifficulty() const;

private:
    Routine BuildWays();
};
