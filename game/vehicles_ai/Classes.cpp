#include "game/vehicles_ai/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/BotController.h"
#include "game/vehicles_ai/unit_ai/Classes.h"

void AddVehicleAndAiClasses(ClassList& classes) {
    classes.Add<BotController>();
    AddUnitAiClasses(classes);
}
