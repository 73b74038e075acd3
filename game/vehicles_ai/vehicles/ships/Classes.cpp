/*
 * Adds the five ship components to a class list. It is the last of the three subfolder functions
 * that the vehicles' own function calls, and like the others it only adds, without keeping the
 * list.
 */
#include "game/vehicles_ai/vehicles/ships/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/vehicles/ships/ExtractionShipController.h"
#include "game/vehicles_ai/vehicles/ships/RampSwitch.h"
#include "game/vehicles_ai/vehicles/ships/RideableDropshipCollisionDetection.h"
#include "game/vehicles_ai/vehicles/ships/RideableDropshipVFXController.h"
#include "game/vehicles_ai/vehicles/ships/ShipExplosionDetection.h"

void AddShipClasses(ClassList& classes) {
    classes.Add<ExtractionShipController>();
    classes.Add<RampSwitch>();
    classes.Add<RideableDropshipCollisionDetection>();
    classes.Add<RideableDropshipVFXController>();
    classes.Add<ShipExplosionDetection>();
}
