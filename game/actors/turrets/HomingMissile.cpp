/*
 * Flies a missile frame by frame until it bursts. OnFrame gathers speed, bursts if the target is
 * close enough, and otherwise turns by a limited angle and moves ahead as far as the line of fire
 * is free. Burst ends the flight, shows the explosion and deals the damage. With its target dead
 * or gone, it flies straight on.
 */
#include "game/actors/turrets/HomingMissile.h"

#include <algorithm>

#include "engine/effects/Particles.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/effects/Blast.h"
#include "game/actors/turrets/LineOfFire.h"

void HomingMissile::Describe(ClassOf<HomingMissile>& it) {
    it.Field("speed", &HomingMissile::speed);
    it.Field("topSpeed", &HomingMissile::topSpeed);
    it.Field("acceleration", &HomingMissile::acceleration);
    it.Field("turnRate", &HomingMissile::turnRate);
    it.Field("fuelSeconds", &HomingMissile::fuelSeconds);
    it.Field("fuseRadius", &HomingMissile::fuseRadius);
    it.Field("blastRadius", &HomingMissile::blastRadius);
    it.Field("body", &HomingMissile::body);
    it.Field("explosion", &HomingMissile::explosion);
}

void HomingMissile::OnFrame() {
    const Vector3 place = transform.Position();
    speed = std::min(speed + acceleration * FrameTime(), topSpeed);
    const float step = speed * FrameTime();
    if (target && !target->IsDead) {
        const Vector3 way = target->GetPreferredTargetPoint() - place;
        // The step is added so that a fast missile can't jump past its target: at speed 45 and a
        // frame of 1/60 s it moves 0.75, so it bursts within 1.55.
        if (way.Length() <= fuseRadius + step) {
            Burst(target);
            return;
        }
        transform.SetRotation(
            TurnToward(transform.Rotation(), Quaternion::Look(way), turnRate * FrameTime()));
    }
    const auto hit = FirstInLineOfFire(place, transform.Forward(), step, launcher);
    // Moved to the hit before Burst, which takes this position as the centre of the explosion.
    transform.SetPosition(hit ? hit->point : place + transform.Forward() * step);
    fuelSeconds -= FrameTime();
    if (hit || fuelSeconds <= 0)
        Burst(hit ? ZelvorActor::Of(hit->collider->object) : nullptr);
}

void HomingMissile::Burst(Ref<ZelvorActor> victim) {
    constexpr float SmokeSeconds = 2;
    constexpr float ImpactForce = 500;
    SetEnabled(false);
    for (const Ref<Particles>& smoke : object.GetAllBelow<Particles>())
        smoke->Stop();
    body->SetActive(false);
    object.DestroyAfter(SmokeSeconds);
    Create(*explosion, {.position = transform.Position()});
    const Ref<SceneObject> from = launcher ? Ref<SceneObject>(launcher->object) : nullptr;
    // A blast needs no victim, so it also hurts when the fuel runs out. Without a radius, a
    // missile that met no actor does no damage.
    if (damage > 0 && blastRadius > 0)
        Blast(transform.Position(), blastRadius).Hurt(float(damage), shooter ? shooter : from, from);
    else if (damage > 0 && victim)
        victim->TakeDamage(damage, DamageType::Explosive, ImpactForce, shooter ? shooter : from, from);
}
