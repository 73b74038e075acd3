/*
 * Flies an arrow along an arc, one ray a frame, until something is in its way or its time runs
 * out. Shoot creates it and copies from the weapon what the flight needs; OnFrame then moves the
 * tip and asks FirstInTheWay about the step. Strike ends the flight, sticks the arrow into what it
 * met, and deals damage if it carries any. The one timer autoDestroyTime serves both the flight
 * and the time spent stuck.
 */
#include "game/weapons/arrows/VRArrow.h"

#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/effects/StuntExplosionController.h"
#include "game/interaction/VREvent.h"
#include "game/weapons/WeaponLayers.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/effects/ImpactManager.h"
#include "game/weapons/effects/StickingPlace.h"
#include "game/weapons/force/EnergyShield.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

constexpr float ForceOfAnArrow = 100, DepthOfAnArrow = 0.12f;

}  // namespace

void VRArrow::Describe(ClassOf<VRArrow>& it) {
    it.Field("gravity", &VRArrow::gravity);
    it.Field("autoDestroyTime", &VRArrow::autoDestroyTime);
    it.Field("stuckTime", &VRArrow::stuckTime);
    it.Field("HitSFX", &VRArrow::HitSFX);
    it.Field("impact", &VRArrow::impact);
    it.Field("flightLook", &VRArrow::flightLook);
}

void VRArrow::Shoot(const SceneObject& original, const VRGunHandler& weapon, Vector3 origin, Vector3 velocity,
                    int damage) {
    VRArrow& arrow =
        *Create(original, {.position = origin, .rotation = Quaternion::Look(velocity)})->Get<VRArrow>();
    // The aim is copied for its layers and its shooter; OnFrame overwrites origin, direction and
    // range with those of the step. Without the Minerals bit the ray ignores that layer.
    arrow.way = weapon.Aim();
    arrow.way.layers &= ~LayerBit(WeaponLayers::Minerals);
    arrow.velocity = velocity;
    arrow.damage = damage;
    arrow.isMine = weapon.IsMine();
    arrow.instigator = weapon.Instigator();
    arrow.inFlight = true;
}

void VRArrow::OnFrame() {
    if ((autoDestroyTime -= FrameTime()) <= 0)
        return object.Destroy();
    // With no time passed the step would have no length, and so no direction to normalize.
    if (!inFlight || FrameTime() == 0)
        return;
    // Half the frame's fall goes into the step, which is exact under constant gravity. From rest,
    // at a gravity of 10 and a frame of 0.1 s, fall is 1 and the step 0.05, which is half of 10 *
    // 0.1 * 0.1.
    const Vector3 fall = physics->Gravity() * (gravity * FrameTime()),
                  step = (velocity + fall / 2) * FrameTime();
    velocity += fall;
    way.origin = transform.Position();
    way.direction = step.Normalized();
    // The ray spans the whole step, so thin things are not skipped: at 100 metres a second and 50
    // frames a second that is 2 metres.
    way.range = step.Length();
    const std::optional<Hit> hit = FirstInTheWay();
    transform.SetPlace(way.End(hit), Quaternion::Look(velocity));
    if (hit)
        Strike(*hit);
}

std::optional<Hit> VRArrow::FirstInTheWay() const {
    const std::optional<Hit> solid = way.Cast();
    // Shields get their own ray, cut off at the solid hit, so that one behind a wall does not
    // count.
    const std::optional<Hit> disc = physics->Ray(
        way.origin, way.direction, solid ? solid->distance : way.range, LayerBit(WeaponLayers::EnergyShield));
    const Ref<EnergyShield> shield = disc ? disc->object->Get<EnergyShield>() : nullptr;
    // The shooter's own shield lets the arrow through to whatever solid thing was found.
    return shield && shield->caster.Get() != way.shooter.Get() ? disc : solid;
}

void VRArrow::Strike(const Hit& hit) {
    inFlight = false;
    // From here the timer counts the time stuck. The shield case below sets it to 0, and the next
    // OnFrame removes the arrow.
    autoDestroyTime = stuckTime;
    if (flightLook)
        flightLook->SetActive(false);
    transform.SetPosition(hit.point + way.direction * DepthOfAnArrow);
    ImpactManager::Place(impact, hit);
    // It would widen with a shield.
    if (hit.object->Get<EnergyShield>())
        autoDestroyTime = 0;
    else if (hit.collider->Body() || ZelvorActor::Of(hit.object)) {
        // Bodies and actors move, so the arrow becomes a child of the part it hit and travels
        // along. On anything else it stays where it is in the world.
        const StickingPlace place(*hit.object, transform.Position());
        transform.SetPosition(place.point);
        object.SetParent(place.part);
    }

    const Ref<SceneObject> burst =
        Create(*HitSFX, {.position = hit.point, .rotation = Quaternion::Look(hit.normal)});
    // Replayed shots carry no damage, so they leave the burst but neither hurt nor announce a hit.
    if (const Ref<ITakeDamage> victim = DamageableComponent::ReceiverOn(hit.collider->object);
        victim && damage > 0) {
        victim->TakePointDamage(damage, DamageType::Bullet, way.direction, hit, ForceOfAnArrow, instigator,
                                object);
        VREvent::Send("ApplyDamage", {Ref<VRArrow>(*this), hit.object});
    }
    if (const Ref<StuntExplosionController> stun = burst->Get<StuntExplosionController>()) {
        // Whose shot it was has to be set before InitCollision starts the stun.
        stun->isMine = isMine;
        stun->InitCollision();
    }
}
