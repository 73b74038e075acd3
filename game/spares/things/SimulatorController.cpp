/*
 * Mounts the weapon on this object in the first frame, and fires it each time Shoot is called.
 */
#include "game/spares/things/SimulatorController.h"

#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/guns/VRGunHandler.h"

void SimulatorController::Describe(ClassOf<SimulatorController>& it) {
    it.Field("Gun", &SimulatorController::Gun);
    it.Method("Shoot", &SimulatorController::Shoot);
}

void SimulatorController::OnFirstFrame() {
    Gun->Get<WeaponNetManager>()->Mount(object);
}

void SimulatorController::Shoot() {
    VRGunHandler& gun = *Gun->Get<WeaponNetManager>()->myGun;
    // Set anew before each shot, so that neither a magazine nor an earlier shot matters.
    gun.requireMagToShoot = false;
    gun.hasBullet = true;
    gun.Shoot();
}
