#include "game/editor/things/NewThing.h"

#include <algorithm>

#include "engine/text/Guid.h"
#include "game/world/map/MapObjects.h"

namespace {

using In = MapThing::List;

struct Known {
    const char* id;
    MapThing::List list;
    /// None for places, and for what is called by its id.
    const char* type;
};

constexpr Known AllKnown[] = {{"Editor_WarpGate", In::Targets, "WarpGate"},
                              {"Editor_Minerals", In::MineralSpots, "Minerals"},
                              {"Editor_PathHint", In::PathIndicators, "PathIndicator"},
                              {"Editor_PlayerSpawnPoint", In::PlayerSpawns, ""},
                              {"Editor_DropShipPoint", In::DropPoints, ""},
                              {"Editor_CollectorWayPoints", In::MinerWayPoints, ""},
                              {"Editor_EnemySpawnPoint", In::EnemySpawns, ""},
                              {"Editor_EnemySpawner", In::NetworkActors, "Spawner"},
                              {"Editor_LootBox", In::NetworkActors, "LootBox"},
                              {"Network_AlienArtifact", In::NetworkActors, "AlienArtifact"},
                              {"RideableTurret", In::NetworkActors, "Turret"},
                              {"DestroyableShieldWall_Addr", In::NetworkActors, "Walkable"},
                              {"Spaceship_Wall_Int_Door_Animated", In::NetworkActors, "AnimatedDoor"},
                              {"P_E_Gate_Full_01", In::NetworkActors, "AnimatedDoor"},
                              {"Tower", In::StandardActors, "Tower"},
                              {"TeleportPad", In::StandardActors, "TeleportPad"},
                              {"Gate", In::StandardActors, "Walkable"},
                              {"Wall", In::StandardActors, "Walkable"},
                              {"CliffA", In::StandardActors, "Prop"},
                              {"CliffB", In::StandardActors, "Prop"},
                              {"NavVolume", In::StandardActors, "Prop"},
                              {"SpawnBlocked", In::StandardActors, "Prop"},
                              {"InvisibleWall", In::StandardActors, "Prop"},
                              {"KillVolume", In::StandardActors, "Prop"},
                              {"InvisibleNavmesh", In::StandardActors, "Prop"},
                              {"OcclusionVolume_Runtime", In::StandardActors, "Prop"},
                              {"OcclusionTrigger_Runtime", In::StandardActors, "Prop"}};

}  // namespace

std::optional<MapThing> NewThing(const std::string& id) {
    const auto known = std::ranges::find(AllKnown, id, &Known::id);
    const bool isKnown = known != std::end(AllKnown);
    if (!isKnown && !PropOfMaps(id))
        return {};
    MapThing thing{.list = isKnown ? known->list : In::StandardActors,
                   .actor = {.UID = NewGuid(),
                             .AddressableId = id,
                             .isAddressable = !isKnown,
                             .Type = isKnown ? known->type : "Prop",
                             .isNeutral = true,
                             .Scale = Vector3::One}};
    return thing;
}
