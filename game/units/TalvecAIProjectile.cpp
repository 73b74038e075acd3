/*
 * Flies a projectile frame by frame, from `Launch` until it hits something or its time is up, and
 * then returns it to the pool. Each frame tests the coming step before taking it, first for a
 * blade and then for an obstacle, so a fast shot can't skip what is thin. `Burst` deals the damage
 * and shows the effect.
 */
#include "game/units/TalvecAIProjectile.h"

#include "engine/physics/Collider.h"
#include "game/actors/effects/SplashDamageController.h"
#include "game/actors/turrets/LineOfFire.h"
#include "game/units/TalvecAIObjectPool.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/melee/EnergyBladeDamager.h"

void TalvecAIProjectile::Describe(ClassOf<TalvecAIProjectile>& it) {
    it.Field("speed", &TalvecAIProjectile::speed);
    it.Field("lifeSeconds", &TalvecAIProjectile::lifeSeconds);
    it.Field("impactEffect", &TalvecAIProjectile::impactEffect);
}

void TalvecAIProjectile::Launch(TalvecAISystem& by, int amount) {
    shooter = by;

    // Copies are used again, so whatever the last flight left behind is reset here.
    damage = amount;
    age = 0;
    isDeflected = false;
}

void TalvecAIProjectile::OnFrame() {
    const Vector3 from = transform.Position(), direction = transform.Forward();
    constexpr float DeflectedPace = 3;
    const float step = speed * (isDeflected ? DeflectedPace : 1) * FrameTime();
    if (!isDeflected && EnergyBladeDamager::Deflects(from, from + direction * step)) {
        isDeflected = true;
        // Turns it back and somewhat upward: a flight along (0, 0, 1) becomes one along (0, 0.4,
        // -1), about 22 degrees up. It moves on only in the next frame, at three times its speed,
        // and can't be deflected again.
        return transform.SetRotation(Quaternion::Look(Vector3::Up * 0.4f - direction));
    }
    // A muzzle may be inside what stands right before it.
    const float barrel = age == 0 ? 1 : 0;
    // With a speed of 25 and a frame of 0.02 seconds the step is 0.5; in the first frame the test
    // starts 1 further back and is 1.5 long.
    if (const auto hit = FirstInLineOfFire(from - direction * barrel, direction, barrel + step, shooter)) {
        Burst(*hit);
        return;
    }
    transform.SetPosition(from + direction * step);
    if ((age += FrameTime()) > lifeSeconds)
        TalvecAIObjectPool::Despawn(object);
}

void TalvecAIProjectile::Burst(const Hit& hit) {
    constexpr float EffectSeconds = 2, Force = 100;
    const Ref<ITakeDamage> victim = DamageableComponent::ReceiverOn(hit.collider->object);
    // The shooter may be gone by now; effect and return to the pool don't depend on it.
    if (shooter && shooter->IsMine()) {
        // Whoever hears of a player's death may remove the shooter at once.
        const Ref<SceneObject> by = shooter->object;
        // Told before any damage is dealt, while the shooter is certain to be there. A wall counts
        // as a miss, as nothing on it takes damage.
        shooter->ProjectileHasCollided(bool(victim));
        if (victim)
            victim->TakePointDamage(damage, DamageType::Bullet, transform.Forward(), hit, Force, by, object);
        if (const Ref<SplashDamageController> splash = object.Get<SplashDamageController>())
            splash->InitCollision(by);
    }
    if (impactEffect)
        TalvecAIObjectPool::SpawnEffect(*impactEffect, hit.point, Quaternion::Look(hit.normal),
                                        EffectSeconds);
    TalvecAIObjectPool::Despawn(object);
}
