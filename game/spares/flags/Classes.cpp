/*
 * Adds the components of the flag game to the list it is given; FlagBase comes from the same
 * header as Flag.
 */
#include "game/spares/flags/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/spares/flags/DeathMatchController.h"
#include "game/spares/flags/Flag.h"
#include "game/spares/flags/ZelvorPlayer.h"
#include "game/spares/flags/ZelvorPlayerBodyPart.h"

void AddFlagGameClasses(ClassList& classes) {
    classes.Add<DeathMatchController>();
    classes.Add<Flag>();
    classes.Add<FlagBase>();
    classes.Add<ZelvorPlayer>();
    classes.Add<ZelvorPlayerBodyPart>();
}
