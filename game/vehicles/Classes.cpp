/*
 * Puts the vehicle components on the class list, directly or through the lists of the driving, gun
 * and ship folders, so that a single call to AddVehicleClasses covers all of them.
 */
#include "game/vehicles/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles/CockpitPanel.h"
#include "game/vehicles/RideableMechController.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/ZelvorVehicle.h"
#include "game/vehicles/driving/Classes.h"
#include "game/vehicles/guns/Classes.h"
#include "game/vehicles/ships/Classes.h"

void AddVehicleClasses(ClassList& classes) {
    classes.Add<CockpitPanel>();
    classes.Add<RideableMechController>();
    classes.Add<VehicleSeats>();
    classes.Add<ZelvorVehicle>();
    AddDrivingClasses(classes);
    AddMannedGunClasses(classes);
    AddShipClasses(classes);
}
