/*
 * Moves a match onto land that was made for another mode. A new map of the wanted mode is taken
 * apart, and its things are fitted to the old land's limits and set down where there is room,
 * gates first. They go back into the new map's record, from which the match parts are copied into
 * the old one. That is then written under the same id.
 */
#include "game/editor/beginning/MapConversion.h"

#include <algorithm>

#include "game/editor/beginning/MatchGround.h"
#include "game/editor/beginning/NewLand.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/beginning/SmallerLand.h"
#include "game/editor/draft/MapThings.h"
#include "game/world/map/MapFolder.h"

namespace {

float RadiusOf(const MapThing& thing) {
    using enum MapThing::List;
    // Aliens come as a crowd.
    return thing.list == Targets ? 7 : thing.list == EnemySpawns ? 5 : thing.list == PlayerSpawns ? 0.8f : 2;
}

/// All that lies around a gate goes along with it.
void SetOnGround(std::vector<MapThing>& things, const MapRecords::World& map) {
    constexpr float Home = 25;
    struct Gate {
        Vector3 before, now;
    };
    std::vector<Gate> gates;
    MatchGround ground(map);
    // Gates come first, because the other things follow what their gate has moved. The partition
    // is stable, so things keep their order among themselves.
    std::ranges::stable_partition(
        things, [](const MapThing& thing) { return thing.list == MapThing::List::Targets; });
    for (MapThing& thing : things) {
        Vector3& place = thing.actor.Position;
        const Vector3 before = place;
        // Compares places from before any move. If a gate went from x 0 to x 10, a start at x 3
        // looks for room around 13.
        const auto gate = std::ranges::find_if(
            gates, [&](const Gate& one) { return (one.before - before).Flat().Length() < Home; });
        if (gate != gates.end())
            place += gate->now - gate->before;
        place = ground.PlaceNear(place, RadiusOf(thing));
        if (thing.list == MapThing::List::Targets)
            gates.push_back({before, place});
    }
}

}  // namespace

void ConvertOwnMap(const std::string& uid, GameType mode) {
    MapRecords::World map = ReadMap(uid);
    if (map.mainGameMode == NameOf(mode))
        return;
    MapRecords::World beginning = NewMap(mode, map.title, map.environment.biome);
    std::vector<MapThing> things = TakeThings(beginning);
    const SmallerLand closer(things, beginning.terrain.Limits(), map.terrain.Limits(),
                             SmallerLand::Moves::All);
    for (MapThing& thing : things)
        thing.actor.Position = closer.PlaceOf(thing);
    // Space has no ground to search, so there the deck is laid under the things instead, once they
    // are in the record.
    const bool isInSpace = map.environment.biome == "Space";
    if (!isInSpace)
        SetOnGround(things, map);
    PutThings(beginning, things);

    // The new map's standardActors are not copied, so the old scenery stays as it was.
    map.mainGameMode = beginning.mainGameMode;
    map.stages = beginning.stages;
    map.startPoint = beginning.startPoint;
    map.autoDifficulties = true;
    map.gameplayParameters.protectMode = beginning.gameplayParameters.protectMode;
    map.gameplayParameters.maxPlayers = 0;
    map.gameplayParameters.extraInitialSpawners = beginning.gameplayParameters.extraInitialSpawners;
    // Only in Conquer does one fight them.
    std::erase_if(map.networkActors, [](const auto& actor) { return actor.Type == "Spawner"; });
    map.networkActors.insert(map.networkActors.end(), beginning.networkActors.begin(),
                             beginning.networkActors.end());
    if (isInSpace)
        LayDeck(map);
    PlaceForOwnMap(uid)({{uid + ".txt", MapRecords::World::ToJSON(map)}});
}
