#include "game/player/flat/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/flat/FPSController.h"

void AddFlatScreenClasses(ClassList& classes) {
    classes.Add<FPSController>();
}
