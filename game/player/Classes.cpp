/*
 * Adds the components of players to the list of classes that it is given. Parts with a `Classes.h`
 * of their own bring theirs by a function, and the rest are named one by one.
 */
#include "game/player/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/player/ControlSign.h"
#include "game/player/KeyLabel.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/Classes.h"
#include "game/player/calibration/Classes.h"
#include "game/player/flat/Classes.h"
#include "game/player/hands/Classes.h"
#include "game/player/movement/Classes.h"
#include "game/player/rig/FallenSight.h"
#include "game/player/rig/TacticalView.h"
#include "game/player/rig/UIWeaponSelectorTrigger.h"

void AddPlayerClasses(ClassList& classes) {
    AddBodyClasses(classes);
    AddHandAndHeadClasses(classes);
    AddCalibrationClasses(classes);
    AddFlatScreenClasses(classes);
    // These come from this folder and from `rig`. A new one there needs both its header above and
    // a line here.
    classes.Add<ControlSign>();
    classes.Add<FallenSight>();
    classes.Add<KeyLabel>();
    classes.Add<PersonalInventoryController>();
    classes.Add<TacticalView>();
    classes.Add<UIWeaponSelectorTrigger>();
    classes.Add<ZelvorPlayerController>();
    AddMovementClasses(classes);
}
