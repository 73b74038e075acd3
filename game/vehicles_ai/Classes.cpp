#include "game/vehicles_ai/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/BotController.h"

void AddVehicleAndAiClasses(ClassList& classes) {
    classes.Add<BotController>();
}
