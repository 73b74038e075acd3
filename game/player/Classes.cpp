#include "game/player/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/FPSController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/Classes.h"
#include "game/player/movement/Classes.h"

void AddPlayerClasses(ClassList& classes) {
    AddBodyClasses(classes);
    classes.Add<FPSController>();
    classes.Add<ZelvorPlayerController>();
    AddMovementClasses(classes);
}
