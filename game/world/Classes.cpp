#include "game/world/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/world/EditorDoorController.h"
#include "game/world/LevelPlan.h"
#include "game/world/WorldBuilder.h"
#include "game/world/WorldEditor.h"
#include "game/world/terrain/TerrainGenerator.h"

void AddWorldClasses(ClassList& classes) {
    classes.Add<EditorDoorController>();
    classes.Add<LevelPlan>();
    classes.Add<TerrainGenerator>();
    classes.Add<WorldBuilder>();
    classes.Add<WorldEditor>();
}
