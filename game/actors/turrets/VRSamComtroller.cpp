#include "game/actors/turrets/VRSamComtroller.h"

#include "game/actors/turrets/MissileLauncher.h"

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
    object.Get<MissileLauncher>()->Launch(target, damage, Creator());
}
