/*
 * Passes hits on a body part to the actor it belongs to, scaled by the part's multipliers. Callers
 * find the part through `ReceiverOn` and then use one of two ways in, which treat the kinds of
 * damage differently. Without an actor a hit ends here.
 */
#include "game/weapons/effects/DamageableComponent.h"

#include "engine/maths/Numbers.h"
#include "game/actors/ZelvorActor.h"

void DamageableComponent::Describe(ClassOf<DamageableComponent>& it) {
    it.Field("myActor", &DamageableComponent::myActor);
    it.Field("forceMultiplier", &DamageableComponent::forceMultiplier);
    it.Field("fireMultiplier", &DamageableComponent::fireMultiplier);
    it.Field("explosiveMultiplier", &DamageableComponent::explosiveMultiplier);
    it.Field("sniperMultiplier", &DamageableComponent::sniperMultiplier);
    it.Field("meleeMultiplier", &DamageableComponent::meleeMultiplier);
}

void DamageableComponent::OnCreated() {
    if (!myActor)
        myActor = object.GetAbove<ZelvorActor>(Inactive::Include);
}

Ref<ITakeDamage> DamageableComponent::ReceiverOn(const SceneObject& target) {
    // Asked for first, because an object may carry both a part and an actor, and going straight to
    // the actor would skip the multipliers.
    if (const Ref<DamageableComponent> part = target.Get<DamageableComponent>())
        return part;
    return target.Get<ITakeDamage>();
}

Ref<ZelvorActor> DamageableComponent::GetDamagedActor() {
    return myActor;
}

void DamageableComponent::TakeDamage(int damageAmount, DamageType damageType, float impactForce,
                                     Ref<SceneObject> instigator, Ref<SceneObject> causer) {
    if (const int amount = Scaled(damageAmount, damageType); amount > 0 && myActor)
        myActor->TakeDamage(amount, damageType, impactForce, instigator, causer);
}

void DamageableComponent::TakePointDamage(int damageAmount, DamageType damageType, Vector3 damageDirection,
                                          const Hit& hit, float impactForce, Ref<SceneObject> instigator,
                                          Ref<SceneObject> causer) {
    // Other kinds pass unscaled here: with an `explosiveMultiplier` of 2, 20 points arrive as 20,
    // but as 40 through `TakeDamage`. Unlike there, an amount of 0 is still handed on.
    if (damageType == DamageType::Melee || damageType == DamageType::Sniper)
        damageAmount = Scaled(damageAmount, damageType);
    if (myActor)
        myActor->TakePointDamage(damageAmount, damageType, damageDirection, hit, impactForce, instigator,
                                 causer);
}

int DamageableComponent::Scaled(int amount, DamageType type) const {
    switch (type) {
        case DamageType::Melee:
            // Halves go to the even number: at a multiplier of 0.5, 5 points become 2 and 7 become
            // 4. A single point becomes 0.
            return RoundToEven(meleeMultiplier * float(amount));
        case DamageType::Explosive:
            return RoundToEven(explosiveMultiplier * float(amount));
        case DamageType::Fire:
            return RoundToEven(fireMultiplier * float(amount));
        case DamageType::Sniper:
            return RoundToEven(sniperMultiplier * float(amount));
        default:
            return amount;
    }
}
