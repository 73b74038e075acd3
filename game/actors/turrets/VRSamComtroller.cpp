/*
 * A call of Engage with a target launches one missile; its damage is the turret's own plus the
 * bonus kept in the upgrade controller, or nothing extra where the object has none.
 */
#include "game/actors/turrets/VRSamComtroller.h"

#include "game/actors/turrets/MissileLauncher.h"
#include "game/actors/upgrades/UpgradeController.h"

void VRSamComtroller::Describe(ClassOf<VRSamComtroller>& it) {
    it.Inherits<DefenceStructure>();
    it.Field("height", &VRSamComtroller::height);
}

void VRSamComtroller::Engage() {
    isFiring = bool(target);
    if (isFiring)
        Shoot();
}

void VRSamComtroller::Shoot() {
    const Ref<UpgradeController> upgrades = object.Get<UpgradeController>();
    object.Get<MissileLauncher>()->Launch(target, damage + (upgrades ? upgrades->upgradedDamage : 0), object);
}
