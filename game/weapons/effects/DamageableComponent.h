#pragma once

#include "engine/objects/SceneObject.h"
#include "game/actors/ITakeDamage.h"

/// A part of an actor that can be hit. It hands each hit on, scaled by its kind, so that a weapon may hurt
/// one part more than another.
class DamageableComponent : public Component, public ITakeDamage {
public:
    static void Describe(ClassOf<DamageableComponent>& it);

    /// The nearest one at or above it, unless set.
    Ref<ZelvorActor> myActor;
    /// On the push that a shot gives its body.
    float forceMultiplier = 1;
    float fireMultiplier = 1, explosiveMultiplier = 1, sniperMultiplier = 1, meleeMultiplier = 1;

    /// Whom to tell of a hit on this object: its hit box before its actor. None when it has neither.
    static Ref<ITakeDamage> ReceiverOn(const SceneObject& target);

    Ref<ZelvorActor> GetDamagedActor() override;
    /// What is scaled down to nothing doesn't reach the actor at all.
    void TakeDamage(int damageAmount, DamageType damageType, float impactForce, Ref<SceneObject> instigator,
                    Ref<SceneObject> causer) override;
    /// Only `Melee` and `Sniper` are scaled.
    void TakePointDamage(int damageAmount, DamageType damageType, Vector3 damageDirection, const Hit& hit,
                         float impactForce, Ref<SceneObject> instigator, Ref<SceneObject> causer) override;

private:
    void OnCreated() override;

    int Scaled(int amount, DamageType type) const;
};
