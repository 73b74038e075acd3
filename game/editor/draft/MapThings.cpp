/*
 * Turns the many lists of a map's record into one flat list of things, and such a list back into
 * the record. The tables pair each kind of list with the member that holds it, so both directions
 * walk the same pairs. TakeThings empties the record as it reads. PutThings uses it to clear the
 * record first, then Putting appends the things one by one, so their order in the flat list
 * becomes their order in the record.
 */
#include "game/editor/draft/MapThings.h"

#include <algorithm>
#include <map>
#include <utility>

namespace {

using In = MapThing::List;
using World = MapRecords::World;
using WorldActor = MapRecords::WorldActor;
using WorldAttackGroup = MapRecords::WorldAttackGroup;
using WorldSpawnPoint = MapRecords::WorldSpawnPoint;
using WorldStage = MapRecords::WorldStage;

struct ActorsOfMap {
    MapThing::List list;
    std::vector<WorldActor> World::* actors;
};
constexpr ActorsOfMap OfMap[] = {{In::StandardActors, &World::standardActors},
                                 {In::NetworkActors, &World::networkActors}};

struct ActorsOfStage {
    MapThing::List list;
    std::vector<WorldActor> WorldStage::* actors;
};
constexpr ActorsOfStage OfStage[] = {{In::Targets, &WorldStage::Targets},
                                     {In::MineralSpots, &WorldStage::MineralSpots},
                                     {In::PathIndicators, &WorldStage::PathIndicators}};

struct PointsOfStage {
    MapThing::List list;
    std::vector<WorldSpawnPoint> WorldStage::* points;
    const char* name;
};
constexpr PointsOfStage Points[] = {{In::PlayerSpawns, &WorldStage::PlayerSpawns, "PlayerSpawn"},
                                    {In::DropPoints, &WorldStage::DropPoints, "DropPoint"},
                                    {In::MinerWayPoints, &WorldStage::MinerWayPoints, "WayPoint"}};

// The point's name is not kept, as PointOf gets a new one when the thing goes back. A point has no
// scale, so the actor gets a plain one.
MapThing ThingAt(const WorldSpawnPoint& point, MapThing::List list, int stage) {
    return {.list = list,
            .stage = stage,
            .actor = {.Team = point.Team,
                      .editorId = point.editorId,
                      .Position = point.Position,
                      .Rotation = point.Rotation,
                      .Scale = Vector3::One},
            .restriction = point.Tag};
}

WorldSpawnPoint PointOf(const MapThing& thing, const std::string& name) {
    return {.Name = name,
            .Tag = thing.restriction,
            .Team = thing.actor.Team,
            .editorId = thing.actor.editorId,
            .Position = thing.actor.Position,
            .Rotation = thing.actor.Rotation};
}

void TakeThingsOfStage(WorldStage& stage, int number, std::vector<MapThing>& things) {
    // The exchange leaves an empty list in the record and hands out the old one, whose actors can
    // then be moved from.
    for (const auto& [list, actors] : OfStage)
        for (WorldActor& actor : std::exchange(stage.*actors, {}))
            things.push_back({.list = list, .stage = number, .actor = std::move(actor)});
    for (const auto& [list, points, name] : Points)
        for (const WorldSpawnPoint& point : std::exchange(stage.*points, {}))
            things.push_back(ThingAt(point, list, number));
    // Counted anew in each stage, so a group is known only by stage and number together. Groups
    // with 2, 0 and 1 spawns give things with the numbers 0, 0 and 2.
    int groups = 0;
    for (const WorldAttackGroup& group : std::exchange(stage.AttackGroups, {})) {
        for (const WorldSpawnPoint& spawn : group.EnemySpawns) {
            MapThing& thing = things.emplace_back(ThingAt(spawn, In::EnemySpawns, number));
            thing.attackGroup = groups;
            thing.preferredTarget = group.PreferedTargetActorUID;
        }
        ++groups;
    }
}

/// Puts things into one record, and counts what gets a number there.
class Putting {
public:
    explicit Putting(World& map) : map(map) {}

    void Put(const MapThing& thing) {
        // These lists belong to the map itself, so they and the starting point are filled before
        // the look at the stages, which may be missing.
        for (const auto& [list, actors] : OfMap)
            if (list == thing.list)
                (map.*actors).push_back(thing.actor);
        if (thing.list == In::StartPoint)
            map.startPoint = PointOf(thing, "StartPoint");
        if (map.stages.empty())
            return;
        // Of three stages, a thing of stage 5 goes into 2 and one of stage -1 into 0.
        const int number = std::clamp(thing.stage, 0, int(map.stages.size()) - 1);
        WorldStage& stage = map.stages[std::size_t(number)];
        for (const auto& [list, actors] : OfStage)
            if (list == thing.list)
                (stage.*actors).push_back(thing.actor);
        // The count runs on through all stages: two player spawns in the first and one in the
        // second are PlayerSpawn1, PlayerSpawn2 and PlayerSpawn3.
        for (const auto& [list, points, name] : Points)
            if (list == thing.list)
                (stage.*points).push_back(PointOf(thing, name + std::to_string(++counts[list])));
        if (thing.list == In::EnemySpawns)
            GroupFor(thing, number)
                .EnemySpawns.push_back(
                    PointOf(thing, "EnemySpawn" + std::to_string(++counts[In::EnemySpawns])));
    }

private:
    // The first thing with a number makes the group and decides its preferred target; that of
    // later ones isn't looked at. A number below 0 makes a new group each time.
    WorldAttackGroup& GroupFor(const MapThing& thing, int number) {
        std::vector<WorldAttackGroup>& groups = map.stages[std::size_t(number)].AttackGroups;
        const auto known = places.find({number, thing.attackGroup});
        if (thing.attackGroup >= 0 && known != places.end())
            return groups[known->second];
        // An index and not an address, as the vector may move its groups when it grows. It is
        // taken before the group is added, so it is the place the new one gets.
        places[{number, thing.attackGroup}] = groups.size();
        return groups.emplace_back(WorldAttackGroup{.Name = "AttackGroup" + std::to_string(++groupCount),
                                                    .PreferedTargetActorUID = thing.preferredTarget});
    }

    World& map;
    std::map<MapThing::List, int> counts;
    int groupCount = 0;
    /// Of each group in its stage, by the stage and the number that the things have for it.
    std::map<std::pair<int, int>, std::size_t> places;
};

}  // namespace

void MapThing::Describe(ClassOf<MapThing>& it) {
    it.Field("list", &MapThing::list);
    it.Field("stage", &MapThing::stage);
    it.Field("actor", &MapThing::actor);
    it.Field("attackGroup", &MapThing::attackGroup);
    it.Field("restriction", &MapThing::restriction);
    it.Field("preferredTarget", &MapThing::preferredTarget);
    it.Field("id", &MapThing::id);
}

std::vector<MapThing> TakeThings(World& map) {
    std::vector<MapThing> things;
    for (const auto& [list, actors] : OfMap)
        for (WorldActor& actor : std::exchange(map.*actors, {}))
            things.push_back({.list = list, .actor = std::move(actor)});
    for (std::size_t number = 0; number < map.stages.size(); ++number)
        TakeThingsOfStage(map.stages[number], int(number), things);
    // There is one starting point in each record, so this thing is there even if nobody has set
    // it. The record keeps an empty one.
    things.push_back(ThingAt(std::exchange(map.startPoint, {}), In::StartPoint, 0));
    return things;
}

void PutThings(World& map, const std::vector<MapThing>& things) {
    // Only called to empty the lists; what it returns is dropped. The stages themselves stay, so
    // that things can be put into them.
    TakeThings(map);
    Putting putting(map);
    for (const MapThing& thing : things)
        putting.Put(thing);
}
