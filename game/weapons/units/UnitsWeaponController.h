#pragma once

#include "engine/objects/SceneObject.h"

class FlameThrower;
class TalvecAISystem;
class VRGunHandler;

/// Lets a unit carry a weapon: it mounts that on every peer, keeps it on the target, and fires a burst at
/// each of the unit's attacks. The gun is a real one, whose model is hidden; only the owner's copy hurts.
class UnitsWeaponController : public Component {
public:
    static void Describe(ClassOf<UnitsWeaponController>& it);

    enum class WeaponType { Default, Flamer, AK5 };

    // ---- Set by the template
    Ref<SceneObject> weaponAttachPoint;

    WeaponType currentWeapon = WeaponType::Default;
    /// Each is none until it has arrived.
    Ref<VRGunHandler> equippedWeapon;
    Ref<FlameThrower> flameThrower;
    bool isFiring = false;

    /// Only the owner's first call counts.
    void MountWeapon(WeaponType weapon);

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void MountWeaponNetworked(int type);
    void MountFlamer();
    void InstantiateBotWeaponNetworked(int viewId);
    void Attack();
    void StopAttack();
    void StopFireFlameNetworked();
    void StopAttackNetworked() { isFiring = false; }
    Vector3 CalculateAimTarget() const;

    Ref<TalvecAISystem> thisTalvec;
};
