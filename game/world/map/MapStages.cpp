/*
 * Builds the stages of a map as objects in the scene and hands the game controller what it needs
 * to run them. Build makes one StageConfig for each record, in order, with its starts, lanes, drop
 * points and mineral spots, and then calls GiveWaves, which pairs stages and records by their
 * index. The controller and its wave manager must exist by then. Where several stages set the same
 * field of the controller, the later one wins, so the order of the stages matters.
 */
#include "game/world/map/MapStages.h"

#include "engine/objects/Create.h"
#include "engine/paths/WalkSurface.h"
#include "game/actors/minerals/MinerWayPoints.h"
#include "game/actors/rewards/DropshipCaller.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/StageConfig.h"
#include "game/world/map/AttackGroupEditor.h"

namespace {

using WorldSpawnPoint = MapRecords::WorldSpawnPoint;

// The number is the count of children before this one is added, so names differ within a holder.
// Drop points and way points share a holder: after two drop points the first way point is "Way
// point 2".
Ref<SceneObject> AddMapPoint(SceneObject& holder, const std::string& name, const WorldSpawnPoint& point) {
    return CreateEmpty(name + std::to_string(holder.ChildCount()),
                       {holder, point.Position, Quaternion::Euler(point.Rotation)});
}

void AddStarts(StageConfig& stage, const std::vector<WorldSpawnPoint>& points, bool tellsHub) {
    const Ref<SceneObject> holder = CreateEmpty("Player Spawns", {stage.object});
    std::vector<Ref<SceneObject>> sides[2];
    for (const WorldSpawnPoint& point : points) {
        stage.playerSpawnPoints.push_back(AddMapPoint(*holder, "Player Spawn ", point));
        sides[point.Team != 0].push_back(stage.playerSpawnPoints.back());
    }
    // Without a start for the first side the controller keeps the places it had.
    if (!tellsHub || sides[0].empty())
        return;
    GameControllerBase::instance->playerSpawnLocationsA = sides[0];
    // A map with starts for one side only lets both sides begin there.
    GameControllerBase::instance->playerSpawnLocationsB = sides[1].empty() ? sides[0] : sides[1];
}

// Team stays 0, so AddStarts puts all of these on the first side and the second side shares them.
std::vector<WorldSpawnPoint> StartsOf(const StageConfig& local) {
    std::vector<WorldSpawnPoint> points;
    for (const Ref<SceneObject>& start : local.playerSpawnPoints)
        points.push_back(
            {.Position = start->transform.Position(), .Rotation = start->transform.Rotation().ToEuler()});
    return points;
}

void AddLanes(StageConfig& stage, const MapRecords::WorldStage& record) {
    const Ref<SceneObject> holder = CreateEmpty("Enenemy Spawns", {stage.object});
    for (const MapRecords::WorldAttackGroup& group : record.AttackGroups) {
        const Ref<AttackGroupEditor> lane = CreateEmpty("Attack group", {holder})->Add<AttackGroupEditor>();
        lane->LoadAttackGroup(group);
        stage.attackGroups.push_back(lane->waveGroup);
    }
}

void AddDropsAndWay(StageConfig& stage, const MapRecords::WorldStage& record, int number) {
    const Ref<SceneObject> holder = CreateEmpty("Drop Points", {stage.object});
    // In versus modes and those for bases, only the first stage's drop points count. Those of
    // later stages are still created but not listed, so Build leaves the ships with the earlier
    // ones.
    const bool dropsCount = number == 0 || !(ModeNow().isForBases || ModeNow().IsVersus());
    for (const WorldSpawnPoint& point : record.DropPoints)
        if (const Ref<SceneObject> drop = AddMapPoint(*holder, "Drop point ", point); dropsCount)
            stage.dropPoints.push_back(drop);
    for (const WorldSpawnPoint& point : record.MinerWayPoints)
        AddMapPoint(*holder, "Way point ", point)->Add<MinerWayPoints>()->stage = number;
}

/// The deposits themselves arrive after the bake, so these keep the ways around them.
void AddMineralSpots(StageConfig& stage, const MapRecords::WorldStage& record) {
    for (const MapRecords::WorldActor& spot : record.MineralSpots) {
        stage.mineralSpots.push_back(CreateEmpty(
            "MineralSpotTransform", {stage.object, spot.Position, Quaternion::Euler(spot.Rotation)}));
        const Ref<WalkSurface> crystal = stage.mineralSpots.back()->Add<WalkSurface>();
        crystal->size = {1.6f, 4, 1.6f};
        crystal->isWalkable = false;
    }
}

}  // namespace

void MapStages::Build(const MapRecords::World& map, const std::vector<Ref<StageConfig>>& local) {
    GameControllerBase& hub = *GameControllerBase::instance;
    const ModeTraits& mode = ModeNow();
    // Where one goes from stage to stage, the mode hands out those of the others. A guest who has built the
    // map before the master would otherwise stand at the last one.
    const bool startsAtFirst = mode.isStaged || mode.isForBases || !mode.hasGates;
    for (const MapRecords::WorldStage& record : map.stages) {
        // Taken before the new stage is added, so it is the index of this record. That holds only
        // if stages is empty when Build begins; GiveWaves relies on the same match.
        const std::size_t number = stages.size();
        // A stage of the level itself, where there is one at this index, provides starts, attack
        // groups and main base in place of the record. Drop points, way points and minerals still
        // come from the record.
        const Ref<StageConfig> own = number < local.size() ? local[number] : nullptr;
        StageConfig& stage = *stages.emplace_back(CreateEmpty(record.StageName)->Add<StageConfig>());
        AddStarts(stage, own ? StartsOf(*own) : record.PlayerSpawns, number == 0 || !startsAtFirst);
        if (own) {
            stage.attackGroups = own->attackGroups;
            stage.mainBase = own->mainBase;
        } else {
            AddLanes(stage, record);
        }
        AddDropsAndWay(stage, record, int(number));
        AddMineralSpots(stage, record);
        // A stage without groups must not wipe out those of an earlier one; the same goes for the
        // drop points below.
        if (!stage.attackGroups.empty())
            hub.waveManager->attackGroups = stage.attackGroups;
        if (const Ref<DropshipCaller> ships = hub.object.Get<DropshipCaller>();
            ships && !stage.dropPoints.empty())
            ships->dropshipDropPoints = stage.dropPoints;
    }
    // Rivals need no time to prepare for the first aliens.
    if (AppSettings::instance->IsPlayingInVersusMode())
        hub.waveManager->gameStartCoolDown = 1;
    // Comes after the loop because it needs a built stage for every record.
    GiveWaves(map);
}

// Gives each stage its own waves, and the wave manager those of one stage: the first that has any
// in a mode for bases, else the last. If stages 0 and 2 have waves, that is 0 or 2. The map must
// be the one the stages were built from.
void MapStages::GiveWaves(const MapRecords::World& map) const {
    WaveManager& director = *GameControllerBase::instance->waveManager;
    std::optional<WaveManagerConfig> played;
    for (std::size_t number = 0; number < stages.size(); ++number) {
        const WaveManagerConfig waves = map.WavesOf(map.stages[number], AppSettings::instance->difficulty);
        stages[number]->waves = waves.waves;
        if (map.stages[number].HasWaves() && !(played && ModeNow().isForBases))
            played = waves;
    }
    // A level of the game's own may have files instead.
    if (const std::optional<WaveManagerConfig> waves = played ? played : director.ReadWaves())
        director.LoadConfig(*waves);
}
