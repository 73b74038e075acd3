/*
 * Adds the four components that move vehicles, or go with their moving, to a class list. The
 * vehicles' own function calls it.
 */
#include "game/vehicles_ai/vehicles/driving/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles_ai/vehicles/driving/CrushingTracks.h"
#include "game/vehicles_ai/vehicles/driving/FlightDrive.h"
#include "game/vehicles_ai/vehicles/driving/GroundDrive.h"
#include "game/vehicles_ai/vehicles/driving/MechAnimatorListener.h"

void AddDrivingClasses(ClassList& classes) {
    classes.Add<CrushingTracks>();
    classes.Add<FlightDrive>();
    classes.Add<GroundDrive>();
    classes.Add<MechAnimatorListener>();
}
