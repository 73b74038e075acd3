/*
 * Flies a pooled bullet by casting one ray a frame over the stretch that it covers in that frame,
 * so a fast one doesn't skip what lies between two places. Switching it on starts the flight and
 * its clock. The first hit ends the flight, leaves a decal and hands over to `ApplyDamage`; the
 * bullet then waits on the same clock until it goes back to the pool.
 */
#include "game/weapons/guns/VRPhysicalBullet.h"

#include "engine/effects/WorldLine.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/ZelvorActor.h"
#include "game/interaction/VREvent.h"
#include "game/interaction/pool/PoolingManager.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/effects/ImpactManager.h"
#include "game/weapons/guns/ShotRay.h"

void VRPhysicalBullet::Describe(ClassOf<VRPhysicalBullet>& it) {
    it.Field("speed", &VRPhysicalBullet::speed);
    it.Field("maxLifeTime", &VRPhysicalBullet::maxLifeTime);
    it.Field("timeToResetAfterHit", &VRPhysicalBullet::timeToResetAfterHit);
}

void VRPhysicalBullet::OnEnabled() {
    isFlying = true;
    timeLeft = maxLifeTime;
    // A line without length wipes the streak of the bullet's last use.
    DrawLine(transform.Position(), transform.Position());
}

void VRPhysicalBullet::OnFrame() {
    timeLeft -= FrameTime();
    if (timeLeft <= 0)
        return PoolingManager::instance().DestroyPoolObject(object);
    if (!isFlying)
        return DrawLine(transform.Position(), transform.Position());

    // At a speed of 100 a frame of 0.02 seconds makes a ray 2 long.
    const ShotRay ray{transform.Position(),        transform.Forward(),
                      speed * FrameTime(),         layerMask,
                      ZelvorActor::Of(instigator), weapon ? weapon->Root() : nullptr};
    const std::optional<Hit> hit = ray.Cast();
    transform.SetPosition(ray.End(hit));
    DrawLine(ray.origin, ray.End(hit));
    if (!hit)
        return;
    isFlying = false;
    timeLeft = timeToResetAfterHit;
    ImpactManager::Place(bulletDecalPrefab, *hit);
    // With no damage the push and the event are left out as well.
    if (damage != 0)
        ApplyDamage(*hit);
}

void VRPhysicalBullet::ApplyDamage(const Hit& hit) {
    // The push doesn't depend on a victim: a loose body that can't be hurt still moves.
    if (const Ref<RigidBody> body = hit.collider->Body())
        body->AddForceAt(hit.point, transform.Forward() * bulletForce, Push::Impulse);
    if (const Ref<ITakeDamage> victim = DamageableComponent::ReceiverOn(hit.collider->object))
        victim->TakePointDamage(damage, DamageType::Bullet, transform.Forward(), hit, bulletForce, instigator,
                                object);
    VREvent::Send("ApplyDamage", {Ref<VRPhysicalBullet>(*this), hit.object});
}

void VRPhysicalBullet::DrawLine(Vector3 from, Vector3 to) const {
    if (const Ref<WorldLine> line = object.Get<WorldLine>())
        line->points = {from, to};
}
