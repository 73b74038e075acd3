/*
 * Passes one class list through eight groups in turn, from bots to vehicles, with one function for
 * each. A new group needs its header included above and its call added below, or its classes stay
 * out of the list.
 */
#include "game/vehicles_ai/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/aliens/Classes.h"
#include "game/vehicles_ai/bots/Classes.h"
#include "game/vehicles_ai/debug/Classes.h"
#include "game/vehicles_ai/flames/Classes.h"
#include "game/vehicles_ai/shells/Classes.h"
#include "game/vehicles_ai/tanks/Classes.h"
#include "game/vehicles_ai/unit_ai/Classes.h"
#include "game/vehicles_ai/vehicles/Classes.h"

void AddVehicleAndAiClasses(ClassList& classes) {
    AddBotClasses(classes);
    AddAlienClasses(classes);
    AddFlameClasses(classes);
    AddShellClasses(classes);
    AddTankClasses(classes);
    AddUnitAiClasses(classes);
    AddUnitDebugClasses(classes);
    AddVehicleClasses(classes);
}
