/*
 * Makes the components of this folder known to the class list it is given; a new ship component
 * needs its own line in AddShipClasses to be among them.
 */
#include "game/vehicles/ships/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles/ships/ExtractionShipController.h"
#include "game/vehicles/ships/RampSwitch.h"
#include "game/vehicles/ships/RideableDropshipCollisionDetection.h"
#include "game/vehicles/ships/RideableDropshipVFXController.h"
#include "game/vehicles/ships/ShipExplosionDetection.h"

void AddShipClasses(ClassList& classes) {
    classes.Add<ExtractionShipController>();
    classes.Add<RampSwitch>();
    classes.Add<RideableDropshipCollisionDetection>();
    classes.Add<RideableDropshipVFXController>();
    classes.Add<ShipExplosionDetection>();
}
