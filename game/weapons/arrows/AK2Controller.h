#pragma once

#include <limits>
#include <vector>

#include "engine/objects/SceneObject.h"

class SoundSource;
class VRGunHandler;

/// On the root of the rifle that can be charged: after the research, holding the trigger fills its coils, and
/// letting go of a full charge fires a `VRArrow` that stuns. Every peer flies its own; the shooter's hurts.
class AK2Controller : public Component {
public:
    static void Describe(ClassOf<AK2Controller>& it);

    Ref<VRGunHandler> gunHandler;
    float chargeTime = 3;
    /// The bolt's speed.
    float projectilePower = 100;
    int damage = 0;
    /// A template.
    Ref<SceneObject> physicalBullet;
    /// Shown while it charges, and grows from nothing to its full size.
    Ref<SceneObject> chargeEffect;
    std::vector<Ref<SoundSource>> audios;
    Ref<SoundSource> shootAudio;

    /// Its effect and sounds run.
    bool charging = false;

    // What the others are told.
    void PlayChargeShoot();
    void StopChargeShoot();

private:
    void OnCreated() override;
    void OnFrame() override;

    void FollowTrigger();
    void EndCharge();
    void InstantiateProjectile(Vector3 origin, Vector3 direction);

    float shootCounter = 0;
    bool isArmed = false;
    double lastShot = -std::numeric_limits<double>::infinity();
};
