#include "game/actors/legacy/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/actors/legacy/ZelvorPlayer.h"
#include "game/actors/legacy/ZelvorPlayerBodyPart.h"

void AddLegacyPlayerClasses(ClassList& classes) {
    classes.Add<ZelvorPlayer>();
    classes.Add<ZelvorPlayerBodyPart>();
}
