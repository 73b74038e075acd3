/*
 * Adds the magazine pouch and the gun's counter to the list of component classes it is given.
 */
#include "game/weapons/ammunition/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/weapons/ammunition/MagazineSelectorController.h"
#include "game/weapons/ammunition/VisualAmmo.h"

void AddAmmunitionClasses(ClassList& classes) {
    classes.Add<MagazineSelectorController>();
    classes.Add<VisualAmmo>();
}
