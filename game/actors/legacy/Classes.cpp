/*
 * Puts the legacy player component on the class list it is given.
 */
#include "game/actors/legacy/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/legacy/ZelvorPlayer.h"

void AddLegacyPlayerClasses(ClassList& classes) {
    classes.Add<ZelvorPlayer>();
}
