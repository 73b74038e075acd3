#pragma once

#include "engine/objects/SceneObject.h"

/// Lets a `TalvecAIProjectile` hurt all around the place where it lands, beside what it hits.
class SplashDamageController : public Component {
public:
    static void Describe(ClassOf<SplashDamageController>& it);

    float activationRadius = 7;
    /// At the centre.
    float damage = 50;

    /// Every copy of the projectile calls it; that of the attacker's owner hurts.
    void InitCollision(Ref<SceneObject> instigator) const;
};
