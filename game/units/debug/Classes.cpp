/*
 * Registers the two components of the unit debug display with the class list.
 */
#include "game/units/debug/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/units/debug/TalvecDebugUi.h"
#include "game/units/debug/UIDebugger.h"

void AddUnitDebugClasses(ClassList& classes) {
    classes.Add<TalvecDebugUi>();
    classes.Add<UIDebugger>();
}
