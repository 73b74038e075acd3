/*
 * Adds the two debugging components, TalvecDebugUi and UIDebugger, to the class list.
 */
#include "game/vehicles_ai/debug/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/debug/TalvecDebugUi.h"
#include "game/vehicles_ai/debug/UIDebugger.h"

void AddUnitDebugClasses(ClassList& classes) {
    classes.Add<TalvecDebugUi>();
    classes.Add<UIDebugger>();
}
