#include "game/weapons/fire/ParticleWeaponsReplicator.h"

#include "game/weapons/arrows/AK2Controller.h"
#include "game/weapons/fire/FlameThrowerController.h"

void ParticleWeaponsReplicator::Describe(ClassOf<ParticleWeaponsReplicator>& it) {
    it.Field("weapon", &ParticleWeaponsReplicator::weapon);
    it.Remote("ShootNetworked", &ParticleWeaponsReplicator::ShootNetworked, From::Owner);
    it.Remote("StopShootingNetworked", &ParticleWeaponsReplicator::StopShootingNetworked, From::Owner);
    it.Remote("ChargeShootNetworking", &ParticleWeaponsReplicator::ChargeShootNetworking, From::Owner);
    it.Remote("StopChargeShootNetworking", &ParticleWeaponsReplicator::StopChargeShootNetworking,
              From::Owner);
}

void ParticleWeaponsReplicator::Tell(void (ParticleWeaponsReplicator::*call)(WeaponType)) {
    if (IsMine())
        Call(To::Others, call, weapon);
}

void ParticleWeaponsReplicator::ShootNetworked(WeaponType thisWeapon) {
    if (IsFor(thisWeapon, WeaponType::Flamethrower))
        object.Get<FlameThrowerController>()->CreateFireFlame();
}

void ParticleWeaponsReplicator::StopShootingNetworked(WeaponType thisWeapon) {
    if (IsFor(thisWeapon, WeaponType::Flamethrower))
        object.Get<FlameThrowerController>()->StopFireFlame();
}

void ParticleWeaponsReplicator::ChargeShootNetworking(WeaponType thisWeapon) {
    if (IsFor(thisWeapon, WeaponType::AK2))
        object.Get<AK2Controller>()->PlayChargeShoot();
}

void ParticleWeaponsReplicator::StopChargeShootNetworking(WeaponType thisWeapon) {
    if (IsFor(thisWeapon, WeaponType::AK2))
        object.Get<AK2Controller>()->StopChargeShoot();
}
