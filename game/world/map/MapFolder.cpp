#include "game/world/map/MapFolder.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <set>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/data/DataFolder.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"
#include "game/foundation/utilities/SafeNames.h"

namespace {

using World = MapRecords::World;
using WorldStage = MapRecords::WorldStage;

constexpr float FarthestPlace = 2000, SmallestScale = 0.01f, LargestScale = 50;
/// Those of room objects travel to every player.
constexpr std::size_t LongestId = 64, LongestParams = 256;

void RefuseUnless(bool holds, const char* reason) {
    if (!holds)
        throw MapRefused(reason);
}

void Tame(float& number, float low, float high) {
    RefuseUnless(std::isfinite(number), MapRefused::Damaged);
    number = std::clamp(number, low, high);
}

void TamePlace(Vector3& position, Vector3& rotation) {
    for (float* way : {&position.x, &position.y, &position.z})
        Tame(*way, -FarthestPlace, FarthestPlace);
    RefuseUnless(rotation.IsFinite(), MapRefused::Damaged);
    rotation = {std::fmod(rotation.x, 360.0f), std::fmod(rotation.y, 360.0f), std::fmod(rotation.z, 360.0f)};
}

/// It may mirror. One that was never set leaves things as they are.
void TameScale(Vector3& scale) {
    if (scale == Vector3::Zero)
        scale = Vector3::One;
    for (float* way : {&scale.x, &scale.y, &scale.z}) {
        Tame(*way, -LargestScale, LargestScale);
        *way = std::copysign(std::max(std::abs(*way), SmallestScale), *way);
    }
}

void TameRules(MapRecords::WorldGamePlayParameters& rules) {
    constexpr int Most = 1000000, FastestEscort = 20;
    for (int* number :
         {&rules.playerHealth, &rules.initialMinerals, &rules.mineralRate, &rules.timeBetweenWaves,
          &rules.respawnTime, &rules.dropshipFrequency, &rules.respawnLimit, &rules.extraInitialSpawners,
          &rules.larvaSpawnTime, &rules.conquerCollectionRate, &rules.minAttackPeriodRange,
          &rules.maxAttackPeriodRange, &rules.payloadBombTimer, &rules.survivalExtractionTimer,
          &rules.escortCheckpointTime})
        *number = std::clamp(*number, -1, Most);
    rules.escortMinerSpeed = std::min(rules.escortMinerSpeed, FastestEscort);
    Tame(rules.maxSupply, 0, Most);
    Tame(rules.counterAttack, 0, 100);
}

void TameEnvironment(MapRecords::WorldEnvironment& environment) {
    constexpr float Brightest = 8;
    Tame(environment.fogDensity, 0, 1);
    Tame(environment.ambientIntensity, -1, Brightest);
    Tame(environment.sunLightIntensity, -1, Brightest);
    TameScale(environment.LandscapeScale);
}

std::vector<MapRecords::WorldSpawnPoint*> PointsOfMap(World& map) {
    std::vector<MapRecords::WorldSpawnPoint*> points{&map.startPoint};
    const auto add = [&](std::vector<MapRecords::WorldSpawnPoint>& list) {
        for (MapRecords::WorldSpawnPoint& point : list)
            points.push_back(&point);
    };
    for (WorldStage& stage : map.stages) {
        for (auto* list : {&stage.PlayerSpawns, &stage.DropPoints, &stage.MinerWayPoints})
            add(*list);
        std::erase_if(stage.AttackGroups, [](const auto& group) { return group.EnemySpawns.empty(); });
        for (MapRecords::WorldAttackGroup& group : stage.AttackGroups)
            add(group.EnemySpawns);
    }
    return points;
}

/// The targets come first, so that they keep their ids.
std::vector<MapRecords::WorldActor*> RoomActorsOfMap(World& map) {
    std::vector<MapRecords::WorldActor*> actors;
    for (const auto list : {&WorldStage::Targets, &WorldStage::MineralSpots, &WorldStage::PathIndicators})
        for (WorldStage& stage : map.stages)
            for (MapRecords::WorldActor& actor : stage.*list)
                actors.push_back(&actor);
    for (MapRecords::WorldActor& actor : map.networkActors)
        actors.push_back(&actor);
    return actors;
}

bool HasStartsFor(const World& map, bool isFirstSide) {
    return std::ranges::any_of(map.stages.front().PlayerSpawns,
                               [&](const auto& point) { return (point.Team == 0) == isFirstSide; });
}

bool HasBaseOf(const World& map, int team) {
    return std::ranges::any_of(map.stages, [&](const WorldStage& stage) {
        return std::ranges::count(stage.Targets, team, &MapRecords::WorldActor::Team) > 0;
    });
}

}  // namespace

std::optional<std::string> ReadMapFile(const std::string& uid, const std::string& name,
                                       std::size_t mostBytes) {
    const std::optional<std::string> file = MapFile(uid, name);
    if (!file)
        return {};
    const Game& game = *Game::Current();
    for (const std::string& path : {game.files.PathOf(*file), game.content.PathOf("maps/" + *file)}) {
        std::error_code error;
        const std::uintmax_t size = std::filesystem::file_size(path, error);
        if (error)
            continue;
        RefuseUnless(size <= mostBytes, MapRefused::TooLarge);
        std::string bytes(size, 0);
        RefuseUnless(bool(std::ifstream(path, std::ios::binary).read(bytes.data(), std::ssize(bytes))),
                     MapRefused::Damaged);
        return bytes;
    }
    return {};
}

std::shared_ptr<const Image> ReadMapPicture(const std::string& uid, const std::string& name) {
    const std::optional<std::string> bytes = ReadMapFile(uid, name, MapLimits::PictureBytes);
    try {
        return bytes ? std::make_shared<Image>(
                           Image::DecodeAtMost(*bytes, uid + "/" + name, MapLimits::PictureSide))
                     : nullptr;
    } catch (const std::exception& error) {
        LogWarning(error.what());
        throw MapRefused(MapRefused::Damaged);
    }
}

World ReadMap(const std::string& uid) {
    const std::optional<std::string> text = ReadMapFile(uid, uid + ".txt", MapLimits::RecordBytes);
    if (!text) {
        LogWarning("World doesn't exist in the file path. Please download it before baking it.");
        throw MapRefused(MapRefused::Missing);
    }
    LogInfo("Loading world from " + uid);
    World map;
    try {
        map = World::LoadFromJSON(*text);
    } catch (const std::exception& error) {
        LogWarning(error.what());
        throw MapRefused(MapRefused::Damaged);
    }
    map.UID = uid;
    TameMap(map);
    return map;
}

void TameActor(MapRecords::WorldActor& actor) {
    constexpr int Aliens = 5;
    TamePlace(actor.Position, actor.Rotation);
    TameScale(actor.Scale);
    actor.Team = std::clamp(actor.Team, -1, Aliens);
    actor.SpawnParams = FirstCharacters(actor.SpawnParams, LongestParams);
}

void TameMap(World& map) {
    const std::vector<MapRecords::WorldSpawnPoint*> points = PointsOfMap(map);
    const std::vector<MapRecords::WorldActor*> roomActors = RoomActorsOfMap(map);
    RefuseUnless(map.stages.size() <= MapLimits::Stages && map.standardActors.size() <= MapLimits::Props &&
                     roomActors.size() <= MapLimits::RoomObjects && points.size() <= MapLimits::Points,
                 MapRefused::TooLarge);
    for (MapRecords::WorldSpawnPoint* point : points)
        TamePlace(point->Position, point->Rotation);
    for (MapRecords::WorldActor& actor : map.standardActors)
        TameActor(actor);
    std::set<std::string> names;
    for (MapRecords::WorldActor* actor : roomActors) {
        TameActor(*actor);
        for (std::size_t number = names.size();
             actor->UID.empty() || actor->UID.size() > LongestId || !names.insert(actor->UID).second;
             ++number)
            actor->UID = "Map object " + std::to_string(number);
    }
    TameRules(map.gameplayParameters);
    TameEnvironment(map.environment);
}

std::size_t StagesWithBases(const World& map) {
    const auto bare =
        std::ranges::find_if(map.stages, [](const WorldStage& stage) { return stage.Targets.empty(); });
    return std::size_t(bare - map.stages.begin());
}

void RequirePlayable(const World& map, GameType mode, const std::vector<std::string>& enemyKinds) {
    using enum GameType;
    const auto isAmong = [&](std::initializer_list<GameType> modes) {
        return std::ranges::count(modes, mode) > 0;
    };
    RefuseUnless(!map.stages.empty() && HasStartsFor(map, true), MapRefused::NoStarts);
    RefuseUnless(!isAmong({CaptureTheFlag, TeamDeathMatch, Supremacy}) || HasStartsFor(map, false),
                 MapRefused::NoStarts);

    const std::size_t bases = isAmong({Domination, Survival})                   ? 2
                              : isAmong({Defense, Protect, Conquer, Supremacy}) ? 1
                                                                                : 0;
    RefuseUnless(StagesWithBases(map) >= bases, MapRefused::NoBases);
    RefuseUnless(mode != CaptureTheFlag || (HasBaseOf(map, 0) && HasBaseOf(map, 1)), MapRefused::NoBases);
    RefuseUnless(mode != Roguelite || map.dungeonProcedural, MapRefused::NoBases);

    const bool hasWaves = std::ranges::any_of(map.stages, [&](const WorldStage& stage) {
        return !PlayableWaves(stage.Waves.waves, enemyKinds).empty();
    });
    const bool hasLanes =
        std::ranges::any_of(map.stages, [](const WorldStage& stage) { return !stage.AttackGroups.empty(); });
    const bool hasNests = std::ranges::count(map.networkActors, "Spawner", &MapRecords::WorldActor::Type) > 0;
    RefuseUnless(!isAmong({Defense, Protect, Domination, Survival}) || (hasWaves && hasLanes),
                 MapRefused::NoAliens);
    RefuseUnless(mode != Conquer || (hasWaves && hasNests), MapRefused::NoAliens);
}
