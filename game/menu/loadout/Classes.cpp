/*
 * Adds the component classes of the weapons page to the list it is given; a new component of this
 * page has to be added here too.
 */
#include "game/menu/loadout/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/menu/loadout/HoverUIDetector.h"
#include "game/menu/loadout/LoadoutAvatarController.h"
#include "game/menu/loadout/UISlotItemController.h"
#include "game/menu/loadout/WeaponSelectorLoadoutController.h"

void AddLoadoutClasses(ClassList& classes) {
    classes.Add<HoverUIDetector>();
    classes.Add<LoadoutAvatarController>();
    classes.Add<UISlotItemController>();
    classes.Add<WeaponSelectorLoadoutController>();
}
