/*
 * Gives one of the player's maps another mode and keeps its land and surroundings. A new map for
 * that mode lends its stages, start point and actors, after its things have been fitted to the old
 * ground.
 */
#include "game/editor/MapConversion.h"

#include <algorithm>

#include "game/editor/MapThings.h"
#include "game/editor/NewMap.h"
#include "game/editor/ground/GroundSheet.h"
#include "game/world/map/MapFolder.h"

namespace {

GroundSheet GroundOf(const MapRecords::World& map) {
    GroundSheet sheet;
    const MapRecords::WorldTerrain& land = map.terrain;
    // If there is no picture, that side of the sheet stays as it began.
    if (const auto picture = ReadMapPicture(map.UID, land.heightMapFileNameL))
        sheet.SetHeights(GroundSheet::Left, *picture, land.hasFineHeights);
    if (const auto picture = ReadMapPicture(map.UID, land.heightMapFileNameR))
        sheet.SetHeights(GroundSheet::Right, *picture, land.hasFineHeights);
    return sheet;
}

/// What was made for a larger land moves closer together.
void SetOnGround(std::vector<MapThing>& things, Vector2 limitsBefore, const MapRecords::World& map) {
    const GroundSheet ground = GroundOf(map);
    const Vector2 limits = map.terrain.Limits();
    for (MapThing& thing : things) {
        Vector3& place = thing.actor.Position;
        // From limits of 100 to limits of 50, a thing at 40 moves to 20. On a larger land the
        // factor stays at 1. The height comes last, since it is looked up at the new place.
        place.x *= std::min(limits.x / limitsBefore.x, 1.0f);
        place.z *= std::min(limits.y / limitsBefore.y, 1.0f);
        place.y = ground.MetresAt(place, limits);
    }
}

}  // namespace

void ConvertOwnMap(const std::string& uid, GameType mode) {
    MapRecords::World map = ReadMap(uid);
    if (map.mainGameMode == NameOf(mode))
        return;
    MapRecords::World beginning = NewMap(mode, map.title, map.environment.biome);
    // Taken out and put back, so that the actors copied further down already stand on the old
    // map's ground.
    std::vector<MapThing> things = TakeThings(beginning);
    SetOnGround(things, beginning.terrain.Limits(), map);
    PutThings(beginning, things);

    map.mainGameMode = beginning.mainGameMode;
    map.stages = beginning.stages;
    map.startPoint = beginning.startPoint;
    map.autoDifficulties = true;
    map.gameplayParameters.protectMode = beginning.gameplayParameters.protectMode;
    map.gameplayParameters.maxPlayers = 0;
    // Only in Conquer does one fight them.
    std::erase_if(map.networkActors, [](const auto& actor) { return actor.Type == "Spawner"; });
    // Added after the old spawners are gone, so that those which the new mode brings stay.
    map.networkActors.insert(map.networkActors.end(), beginning.networkActors.begin(),
                             beginning.networkActors.end());
    PlaceForOwnMap(uid)({{uid + ".txt", MapRecords::World::ToJSON(map)}});
}
