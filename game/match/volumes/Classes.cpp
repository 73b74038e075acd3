/*
 * Registers the components of this folder that act on a player's position.
 */
#include "game/match/volumes/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/match/volumes/EndVolumeController.h"
#include "game/match/volumes/KillVolumeController.h"

void AddVolumeClasses(ClassList& classes) {
    classes.Add<EndVolumeController>();
    classes.Add<KillVolumeController>();
}
