/*
 * Sets off one Blast at its own place when the projectile lands. IsMine of the attacker picks the
 * peer that deals the damage; if no attacker is found, the splash hurts nobody.
 */
#include "game/actors/effects/SplashDamageController.h"

#include "game/actors/ZelvorActor.h"
#include "game/actors/effects/Blast.h"

void SplashDamageController::Describe(ClassOf<SplashDamageController>& it) {
    it.Field("activationRadius", &SplashDamageController::activationRadius);
    it.Field("damage", &SplashDamageController::damage);
}

void SplashDamageController::InitCollision(Ref<SceneObject> instigator) const {
    if (const Ref<ZelvorActor> attacker = ZelvorActor::Of(instigator); attacker && attacker->IsMine())
        Blast(transform.Position(), activationRadius).Hurt(damage, instigator, instigator);
}
