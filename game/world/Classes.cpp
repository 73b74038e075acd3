/*
 * Registers the components of worlds with the class list it is given. They come in groups that
 * follow the folders of their headers: the level's plan and builder, then loading, map, generator
 * and terrain. It holds no state and does nothing but these calls.
 */
#include "game/world/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/world/LevelPlan.h"
#include "game/world/WorldBuilder.h"
#include "game/world/generator/CliffGenerator.h"
#include "game/world/generator/DungeonGenerator.h"
#include "game/world/generator/DungeonRoom.h"
#include "game/world/generator/DungeonSeal.h"
#include "game/world/generator/WorldGenerator.h"
#include "game/world/loading/LoadingSky.h"
#include "game/world/loading/LoadingWatchdog.h"
#include "game/world/map/AttackGroupEditor.h"
#include "game/world/map/DoorLeaf.h"
#include "game/world/map/EditorDoorController.h"
#include "game/world/map/HideOnBake.h"
#include "game/world/map/MapSky.h"
#include "game/world/map/NavMeshBaker.h"
#include "game/world/map/PathIndicator.h"
#include "game/world/terrain/MapEdge.h"
#include "game/world/terrain/TerrainGenerator.h"
#include "game/world/terrain/TextureGenerator.h"

// A further component takes two lines: the include of its header above, and its Add in the group
// of its folder.
void AddWorldClasses(ClassList& classes) {
    classes.Add<LevelPlan>();
    classes.Add<WorldBuilder>();

    classes.Add<LoadingSky>();
    classes.Add<LoadingWatchdog>();

    classes.Add<AttackGroupEditor>();
    classes.Add<DoorLeaf>();
    classes.Add<EditorDoorController>();
    classes.Add<HideOnBake>();
    classes.Add<MapSky>();
    classes.Add<NavMeshBaker>();
    classes.Add<PathIndicator>();

    classes.Add<CliffGenerator>();
    classes.Add<DungeonGenerator>();
    classes.Add<DungeonRoom>();
    classes.Add<DungeonSeal>();
    classes.Add<WorldGenerator>();
    // No include bears this name: the type comes in with one of the other headers, so removing an
    // include that seems idle can break this line.
    classes.Add<InitialTileController>();

    classes.Add<MapEdge>();
    classes.Add<TerrainGenerator>();
    classes.Add<TextureGenerator>();
}
