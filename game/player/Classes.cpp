#include "game/player/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/FPSController.h"
#include "game/player/ZelvorPlayerController.h"

void AddPlayerClasses(ClassList& classes) {
    classes.Add<FPSController>();
    classes.Add<ZelvorPlayerController>();
}
