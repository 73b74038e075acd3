#include "game/world/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/world/EditorDoorController.h"

void AddWorldClasses(ClassList& classes) {
    classes.Add<EditorDoorController>();
#include "game/world/WorldBuilder.h"

void AddWorldClasses(ClassList& classes) {
    classes.Add<WorldBuilder>();
}
