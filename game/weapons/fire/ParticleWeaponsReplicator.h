#pragma once

#include "engine/objects/SceneObject.h"

/// Starts and stops on the other peers what a weapon does with particles and sounds alone: the flame of the
/// `FlameThrowerController` beside it, or the charge of the `AK2Controller`. Only its owner's calls count.
class ParticleWeaponsReplicator : public Component {
public:
    static void Describe(ClassOf<ParticleWeaponsReplicator>& it);

    enum class WeaponType { Flamethrower, AK2 };
    WeaponType weapon = WeaponType::Flamethrower;

    void Shoot() { Tell(&ParticleWeaponsReplicator::ShootNetworked); }
    void StopShooting() { Tell(&ParticleWeaponsReplicator::StopShootingNetworked); }
    void ChargeShoot() { Tell(&ParticleWeaponsReplicator::ChargeShootNetworking); }
    void StopChargeShoot() { Tell(&ParticleWeaponsReplicator::StopChargeShootNetworking); }

private:
    void Tell(void (ParticleWeaponsReplicator::*call)(WeaponType));
    bool IsFor(WeaponType thisWeapon, WeaponType served) const {
        return thisWeapon == served && weapon == served;
    }

    void ShootNetworked(WeaponType thisWeapon);
    void StopShootingNetworked(WeaponType thisWeapon);
    void ChargeShootNetworking(WeaponType thisWeapon);
    void StopChargeShootNetworking(WeaponType thisWeapon);
};
