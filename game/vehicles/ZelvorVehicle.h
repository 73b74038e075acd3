#pragma once

#include "game/actors/ZelvorActor.h"

/// The actor of a machine that moves only when a player drives it. It is on the side of its last driver.
/// Boarding, driving and shooting are the business of the components beside it (README.md).
class ZelvorVehicle : public ZelvorActor {
public:
    static void Describe(ClassOf<ZelvorVehicle>& it);

    enum class VehicleType { Mech, Tank, DropShip };

    VehicleType vehicleType = VehicleType::Mech;
    /// What attackers aim at, seen from its foot.
    Vector3 targetPoint;

    Vector3 GetPreferredTargetPoint() override { return transform.PointToWorld(targetPoint); }

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    void JoinDriver();
};
