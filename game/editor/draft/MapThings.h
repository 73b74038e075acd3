#pragma once

#include <string>
#include <vector>

#include "game/world/map/MapRecords.h"

/// Something that lies in the land of a map: a rock, a gate, a starting place. The record keeps them in many
/// lists, a map that is being edited in its scene.
struct MapThing {
    /// Of the record. The last five are lists of points; of `actor` they keep only where it is, its team and
    /// its `editorId`.
    enum class List {
        StandardActors,
        NetworkActors,
        Targets,
        MineralSpots,
        PathIndicators,
        PlayerSpawns,
        DropPoints,
        MinerWayPoints,
        EnemySpawns,
        StartPoint
    };

    List list = List::StandardActors;
    /// From 0 on; the first two lists and the last have none.
    int stage = 0;
    /// In metres of the played world.
    MapRecords::WorldActor actor;

    // ---- Of enemy spawns

    /// Those of a stage with the same number are one attack group; below 0 each is one by itself.
    int attackGroup = -1;
    /// As `WorldSpawnPoint::Tag` and `WorldAttackGroup::PreferedTargetActorUID`.
    std::string restriction, preferredTarget;

    // ---- While it is edited, and not in the record

    /// Nothing else in the room has it, and it stays the same when the thing is deleted and comes back. Like
    /// that of a view, it tells who has made the thing. 0 is a new one.
    int id = 0;

    /// A match only knows where it is.
    bool IsPlace() const { return list >= List::PathIndicators; }

    static void Describe(ClassOf<MapThing>& it);
};

/// Leaves the record without them. `PutThings` makes of them the same record again, but for the running
/// numbers in the names of places.
std::vector<MapThing> TakeThings(MapRecords::World& map);
/// In the place of those that it has. A stage that isn't there is the last one.
void PutThings(MapRecords::World& map, const std::vector<MapThing>& things);
