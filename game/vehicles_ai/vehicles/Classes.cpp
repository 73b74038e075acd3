/*
 * Adds the vehicle components to a class list: the four of this folder by themselves, those for
 * driving, manned guns and ships through the function of each subfolder. So one call brings in the
 * whole branch.
 */
#include "game/vehicles_ai/vehicles/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/vehicles/CockpitPanel.h"
#include "game/vehicles_ai/vehicles/RideableMechController.h"
#include "game/vehicles_ai/vehicles/VehicleSeats.h"
#include "game/vehicles_ai/vehicles/ZelvorVehicle.h"
#include "game/vehicles_ai/vehicles/driving/Classes.h"
#include "game/vehicles_ai/vehicles/guns/Classes.h"
#include "game/vehicles_ai/vehicles/ships/Classes.h"

void AddVehicleClasses(ClassList& classes) {
    classes.Add<CockpitPanel>();
    classes.Add<RideableMechController>();
    classes.Add<VehicleSeats>();
    classes.Add<ZelvorVehicle>();
    AddDrivingClasses(classes);
    AddMannedGunClasses(classes);
    AddShipClasses(classes);
}
