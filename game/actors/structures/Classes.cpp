#include "game/actors/structures/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/structures/WarpExtractorController.h"

void AddStructureClasses(ClassList& classes) {
    classes.Add<WarpExtractorController>();
}
