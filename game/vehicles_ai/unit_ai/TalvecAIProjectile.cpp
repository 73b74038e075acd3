/*
 * Flies a pooled shot and settles what it hits. Launch notes who fired, OnFrame probes the way
 * ahead before moving, and Burst deals the damage, shows the effect and gives the object back to
 * the pool.
 */
#include "game/vehicles_ai/unit_ai/TalvecAIProjectile.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/vehicles_ai/unit_ai/TalvecAIObjectPool.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"

void TalvecAIProjectile::Describe(ClassOf<TalvecAIProjectile>& it) {
    it.Field("speed", &TalvecAIProjectile::speed);
    it.Field("lifeSeconds", &TalvecAIProjectile::lifeSeconds);
    it.Field("impactEffect", &TalvecAIProjectile::impactEffect);
}

void TalvecAIProjectile::Launch(TalvecAISystem& by, int amount) {
    shooter = by;
    // Kept apart from the shooter, who may be gone before the shot lands.
    team = by.teamId;
    damage = amount;
    // Objects come back from the pool, so the age of the last flight must go.
    age = 0;
}

void TalvecAIProjectile::OnFrame() {
    const Vector3 from = transform.Position(), direction = transform.Forward();
    const float step = speed * FrameTime();
    // Probes the whole way of this frame, so that a fast shot cannot skip a thin target. Its own
    // side and triggers without an actor are flown through.
    for (const Hit& hit : physics->RayAll(from, direction, step)) {
        const Ref<ZelvorActor> actor = hit.collider->object.GetAbove<ZelvorActor>();
        // The hit boxes of players are triggers.
        if (actor ? actor->teamId != team : !hit.collider->IsTrigger()) {
            Burst(hit);
            return;
        }
    }
    transform.SetPosition(from + direction * step);
    if ((age += FrameTime()) > lifeSeconds)
        TalvecAIObjectPool::Despawn(object);
}

void TalvecAIProjectile::Burst(const Hit& hit) {
    constexpr float EffectSeconds = 2, Force = 100;
    const Ref<ITakeDamage> victim = hit.collider->object.GetAbove<ITakeDamage>();
    // Only the game that owns the shooter deals damage, since a unit passes it on to all games
    // itself.
    if (shooter && shooter->IsMine()) {
        if (victim)
            victim->TakePointDamage(damage, DamageType::Bullet, transform.Forward(), hit, Force,
                                    shooter->object, object);
        shooter->ProjectileHasCollided(bool(victim));
    }
    if (impactEffect)
        TalvecAIObjectPool::SpawnEffect(*impactEffect, hit.point, Quaternion::Look(hit.normal),
                                        EffectSeconds);
    TalvecAIObjectPool::Despawn(object);
}
