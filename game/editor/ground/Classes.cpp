#include "game/editor/ground/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/GroundTool.h"
#include "game/editor/ground/LandAround.h"

void AddGroundClasses(ClassList& classes) {
    classes.Add<GroundDraft>();
    classes.Add<GroundTool>();
    classes.Add<LandAround>();
}
