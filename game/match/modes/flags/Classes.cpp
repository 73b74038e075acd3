/*
 * Registers the controller, the flag and the flag's base with the list that the caller passes in.
 */
#include "game/match/modes/flags/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/modes/flags/DeathMatchController.h"
#include "game/match/modes/flags/Flag.h"

void AddFlagClasses(ClassList& classes) {
    classes.Add<DeathMatchController>();
    classes.Add<Flag>();
    classes.Add<FlagBase>();
}
