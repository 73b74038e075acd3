/*
 * Settles by a ray what a shot hits as it is launched, then lets a tracer fly there and applies
 * the result on arrival. Launch stores the hit and the charge on the new object; the Tracer's
 * Arrived event, joined in OnCreated, calls Arrive. A shot that meets nothing flies its full range
 * and ends without effect.
 */
#include "game/actors/turrets/TurretShot.h"

#include <algorithm>

#include "engine/effects/Tracer.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/effects/Blast.h"
#include "game/actors/turrets/LineOfFire.h"
#include "game/actors/visuals/BriefEffect.h"
#include "game/actors/visuals/SideGlow.h"

void TurretShot::Describe(ClassOf<TurretShot>& it) {
    it.Field("hitEffect", &TurretShot::hitEffect);
    it.Field("missEffect", &TurretShot::missEffect);
    it.Field("impactForce", &TurretShot::impactForce);
    it.Field("blastRadius", &TurretShot::blastRadius);
}

void TurretShot::OnCreated() {
    object.Get<Tracer>()->Arrived.Add(*this, &TurretShot::Arrive);
}

std::optional<Hit> TurretShot::FirstMet(Vector3 muzzle, Vector3 way, float range, Ref<ZelvorActor> shooter) {
    // It may be inside what stands right before the gun.
    constexpr float BarrelLength = 1;
    // Starts 1 behind the muzzle and takes that length off again: a hit 26 along the ray is 25
    // from the muzzle. One behind the muzzle would come out negative and becomes 0.01.
    std::optional<Hit> hit =
        FirstInLineOfFire(muzzle - way * BarrelLength, way, range + BarrelLength, shooter);
    if (hit)
        hit->distance = std::max(hit->distance - BarrelLength, 0.01f);
    return hit;
}

void TurretShot::Launch(SceneObject& original, Vector3 from, Quaternion way, float range,
                        const Charge& charge) {
    const std::optional<Hit> hit = FirstMet(from, way.Forward(), range, ZelvorActor::Of(charge.turret));
    const float reach = hit ? hit->distance : range;
    const Tracer& look = *original.Get<Tracer>();
    // Time for the whole streak to arrive, and a little over: reach 120, length 5 and speed 250
    // give 0.5 + 0.3 = 0.8 s.
    const float seconds = (reach + look.length) / look.speed + 0.3f;
    const Ref<TurretShot> shot = ShowBriefly(original, from, way, seconds)->Get<TurretShot>();
    SideGlow::Show(shot->object, charge.turret);
    shot->charge = charge;
    shot->hit = hit;
    // Goes last, since Arrive reads the charge and the hit.
    shot->object.Get<Tracer>()->FlyTo(from + way.Forward() * reach);
}

void TurretShot::Arrive() {
    constexpr float ImpactSeconds = 2;
    if (!hit)
        return;
    // The collider may have gone during the flight. The shot then shows the hit effect, and an
    // explosive one still hurts what is around the stored point.
    const Ref<ITakeDamage> victim = hit->collider ? hit->collider->object.GetAbove<ITakeDamage>() : nullptr;
    if (const Ref<SceneObject> effect = victim || !hit->collider ? hitEffect : missEffect)
        ShowBriefly(*effect, hit->point, Quaternion::Look(hit->normal), ImpactSeconds);
    if (charge.damage <= 0)
        return;
    const Ref<SceneObject> shooter = charge.shooter ? charge.shooter : charge.turret;
    if (charge.isExplosive)
        Blast(hit->point + hit->normal * 0.1f, blastRadius)
            .Hurt(float(charge.damage), shooter, charge.turret);
    else if (victim)
        victim->TakePointDamage(charge.damage, DamageType::Bullet, transform.Forward(), *hit, impactForce,
                                shooter, charge.turret);
}
