#pragma once

#include "engine/objects/SceneObject.h"

/// Lets a unit's projectile hurt all around the place where it lands.
class SplashDamageController : public Component {
public:
    static void Describe(ClassOf<SplashDamageController>& it);

    float activationRadius = 7;
    /// At the centre.
    float damage = 50;

    /// Every copy of the projectile calls it; that of the attacker's owner hurts.
    void InitCollision(Ref<SceneObject> instigator) const;
};
