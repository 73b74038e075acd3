/*
 * Adds the driving classes to the list that the caller passes in, one line for each, so a new
 * class needs its own.
 */
#include "game/vehicles/driving/Classes.h"

#include "engine/classes/ClassList.h"
#include "game/vehicles/driving/CrushingTracks.h"
#include "game/vehicles/driving/FlightDrive.h"
#include "game/vehicles/driving/GroundDrive.h"
#include "game/vehicles/driving/MechAnimatorListener.h"

void AddDrivingClasses(ClassList& classes) {
    classes.Add<CrushingTracks>();
    classes.Add<FlightDrive>();
    classes.Add<GroundDrive>();
    classes.Add<MechAnimatorListener>();
}
