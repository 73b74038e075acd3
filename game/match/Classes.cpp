#include "game/match/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/GameControllerBase.h"
#include "game/match/GameControllerProtect.h"

void AddMatchClasses(ClassList& classes) {
    classes.Add<GameControllerBase>();
    classes.Add<GameControllerProtect>();
}
