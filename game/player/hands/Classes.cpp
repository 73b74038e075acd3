#include "game/player/hands/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/hands/HandController.h"
#include "game/player/hands/HandPoseController.h"

void AddHandAndHeadClasses(ClassList& classes) {
    classes.Add<HandController>();
    classes.Add<HandPoseController>();
}
