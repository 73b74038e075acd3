/*
 * Makes a vehicle take its driver's team and registers it with the lessons on its first frame.
 */
#include "game/vehicles/ZelvorVehicle.h"

#include "game/actors/AskLessons.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/vehicles/VehicleSeats.h"

void ZelvorVehicle::Describe(ClassOf<ZelvorVehicle>& it) {
    it.Inherits<ZelvorActor>();
    it.Field("vehicleType", &ZelvorVehicle::vehicleType);
    it.Field("targetPoint", &ZelvorVehicle::targetPoint);
}

void ZelvorVehicle::OnCreated() {
    // Set ahead of the base call, so base creation code already sees a vehicle.
    actorType = ActorType::Vehicle;
    ZelvorActor::OnCreated();
    object.Get<VehicleSeats>()->DriverChanged.Add(*this, &ZelvorVehicle::JoinDriver);
}

void ZelvorVehicle::OnFirstFrame() {
    const float aboveIt = vehicleType == VehicleType::Tank   ? 4.6f
                          : vehicleType == VehicleType::Mech ? 6
                                                             : 7.5f;
    if (!object.Get<VehicleSeats>()->onlyPassangers)
        AskLessons::NoteVehicle(object, aboveIt);
}

void ZelvorVehicle::JoinDriver() {
    const Ref<ZelvorCharacter> driver = object.Get<VehicleSeats>()->Driver();
    // exchange stores the driver's team and returns the old one, so going from 1 to 2 raises the
    // event, while 2 to 2 doesn't. With no driver, the last team stays.
    if (driver && std::exchange(teamId, driver->teamId) != driver->teamId)
        TeamChanged.Raise();
}
