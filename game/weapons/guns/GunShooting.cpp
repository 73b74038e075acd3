// How a `VRGunHandler` fires, and what that does to others.

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/utilities/Dice.h"
#include "game/interaction/VREvent.h"
#include "game/interaction/VRUtils.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/interaction/pool/PoolingManager.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/WeaponLayers.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/force/GravityGrabbable.h"
#include "game/weapons/guns/GunEffects.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/guns/VRPhysicalBullet.h"
#include "game/weapons/parts/VRGunSlide.h"
#include "game/weapons/parts/VRMagazine.h"

namespace {

constexpr int ShotPulse = 90;
/// Newton seconds for each unit of `bulletForce`.
constexpr float PushOfAShot = 0.6f;
/// The share of it that moves what a gravity gun has lifted.
constexpr float PushOfTheLifted = 0.01f;
/// Degrees by which a kick leans to either side.
constexpr float KickSway = 25;

/// What a hit counts for. The hulls of large aliens are roomier than their bodies: a sniper's bullet goes on
/// to a weak part a little behind the hull.
Ref<ITakeDamage> VictimOf(const ShotRay& ray, const Hit& hit, DamageType type) {
    // Metres behind the hull. A hull struck at 10 m is searched to 11.2 m.
    constexpr float RoomInHull = 1.2f;
    const Ref<ITakeDamage> struck = DamageableComponent::ReceiverOn(hit.collider->object);
    if (!struck || type != DamageType::Sniper)
        return struck;
    // The part has to belong to the actor that was struck, or a bullet could jump to somebody
    // close behind. A multiplier above 1 is what makes a part weak; if none qualifies, the hull
    // itself takes the damage.
    for (const Hit& deeper :
         physics->RayAll(ray.origin, ray.direction, hit.distance + RoomInHull, LayerBit(WeaponLayers::Alive)))
        if (const Ref<DamageableComponent> part = deeper.collider->object.Get<DamageableComponent>();
            part && part->sniperMultiplier > 1 && part->myActor == struck->GetDamagedActor())
            return part;
    return struck;
}

}  // namespace

Vector3 VRGunHandler::Muzzle() const {
    return item->transform.PointToWorld(shootOrigin);
}

Vector3 VRGunHandler::Barrel() const {
    return item->transform.DirectionToWorld(shootDirection).Normalized();
}

// The line that raycast shots and the laser follow. On screen it runs from the eyes, turned by the
// recoil, so that it matches the crosshair; in a hand it runs along the barrel. The check for
// walls is made for this player's own gun alone.
ShotRay VRGunHandler::Aim() const {
    ShotRay ray{Muzzle(), Barrel(), rayCastRange, layers, ZelvorActor::Of(Instigator()), item->Root()};
    if (IsHeldOnScreen()) {
        const Transform& eyes = AskPlayer::Eyes()->transform;
        ray.origin = eyes.Position();
        ray.direction = (eyes.Rotation() * recoil.Turn()).Forward();
    } else if (AskPlayer::Owns(heldBy) && !IsClear(item->transform.Position(), ray)) {
        // A barrel that a hand has pushed through a wall shoots into that wall.
        ray.origin = item->transform.Position();
    }
    return ray;
}

// For projectiles, which need a visible start. `Aim` finds the goal first, then the origin moves
// to the muzzle and the direction is worked out again, since the old one would pass beside the
// goal.
ShotRay VRGunHandler::Launch() const {
    ShotRay ray = Aim();
    if (IsHeldOnScreen()) {
        // It has to be seen leaving the muzzle, and still land under the crosshair.
        const Vector3 goal = ray.End(ray.Cast()), eyes = ray.origin;
        ray.origin = Muzzle();
        // Unless that sticks in a wall.
        if (!IsClear(eyes, ray))
            ray.origin = eyes;
        ray.direction = (goal - ray.origin).Normalized();
    }
    return ray;
}

// Casts from `from` to the ray's origin and no further. The copy keeps the ray's layers and owner,
// so that a wall here is whatever would stop the shot itself.
bool VRGunHandler::IsClear(Vector3 from, const ShotRay& ray) {
    ShotRay way = ray;
    way.origin = from;
    way.direction = (ray.origin - from).Normalized();
    way.range = Distance(from, ray.origin);
    return !way.Cast();
}

// Who answers for the shot: the character that carries the gun, else the local player if the gun
// is in their hand, else the gun's own root. Guns of other players fall into the last case on this
// peer.
Ref<SceneObject> VRGunHandler::Instigator() const {
    if (heldByCharacter)
        return heldByCharacter->Avatar;
    const Ref<ZelvorCharacter> player =
        AskPlayer::Owns(heldBy) && !aiWeapon ? ZelvorCharacter::Local() : nullptr;
    return player ? player->Avatar : item->Root();
}

// One attempt at a shot. The order matters: the wait is charged, the chamber filled if need be,
// listeners told, the slide asked, and only then is the cartridge spent. An empty gun still moves
// its trigger and clicks.
void VRGunHandler::Shoot() {
    if (IsForbidden() || skipShoot || fireLock || (requireMagToShoot && !magazine))
        return CeaseFire();
    // Time by which the shot came late is credited to the next: at -0.02 with a rate of 0.1 the
    // wait is 0.08, so the rate does not sink with the frame rate. A wait still left over is not
    // added.
    untilReady = std::min(untilReady, 0.f) + fireRate;
    if (!useChamberBullet)
        LoadBullet(false);
    if (VREvent::IsHeard("PreShoot"))
        VREvent::Send("PreShoot", {Ref<VRGunHandler>(*this), hasBullet});
    if (slide && !slide->readyToFire())
        return CeaseFire();
    if (effects)
        effects->PlayOnFire();
    if (!hasBullet)
        return ClickDry();

    // Cleared before `Cycle`; afterwards it would wipe out any cartridge that this had put in.
    hasBullet = hasClicked = false;
    if (effects)
        effects->FXOnFire();
    Cycle();
    if (fireType == FireType::RAYCAST)
        FireRaycast();
    else
        FirePhysical(damage);
    // Its own shot may have ended its carrier.
    if (object.IsDying())
        return;
    // After the shot, so that the kick turns the next one and not this one.
    Kick();
    Fired.Raise();
    isFiring = triggerHeld && firingMode == FiringMode::FULLY_AUTOMATIC;
}

// Shows a shot again without damage, push or use of ammunition. The rays are worked out afresh
// from where the gun is on this peer.
void VRGunHandler::ReplayShot(float /*force*/) {
    if (!object.IsActive())
        return;
    if (slide)
        slide->Shoot(true);
    if (effects)
        effects->FXOnFire();
    if (fireType == FireType::PHYSICAL)
        return FirePhysical(0);
    for (const ShotRay& ray : RaysOfAShot())
        if (effects)
            effects->ShowTraceFX(ray, ray.Cast());
}

void VRGunHandler::ShakeVest() const {
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn();
        vest && AskPlayer::Owns(heldBy))
        vest->PlayWeaponEffect(KeltarsBhapticsPlayer::Effect::Recoil, itemId, heldBy->IsLeftHand(),
                               usingSecondHeld);
}

void VRGunHandler::Kick() {
    if (!heldBy)
        return;
    heldBy->TriggerHapticPulse(ShotPulse);
    if (usingSecondHeld && secondHeld && secondHeld->heldBy)
        secondHeld->heldBy->TriggerHapticPulse(ShotPulse);
    ShakeVest();
    // In a jump the hands and the vest still feel the shot, but the gun stays on its aim.
    if (AskPlayer::IsJumping())
        return;
    // On screen no second hand can take the grip, so a gun that has one counts as steadied. The
    // grip then supplies the recoil values in place of the gun.
    const bool isSteadied = secondHeld && (usingSecondHeld || IsHeldOnScreen());
    const RecoilSettings& settings = isSteadied ? static_cast<const RecoilSettings&>(*secondHeld) : *this;
    recoil.Kick(settings, radialRecoil ? dice->Float(0, 360) : dice->Float(-KickSway, KickSway));
}

std::vector<ShotRay> VRGunHandler::RaysOfAShot() const {
    if (shootDirection == Vector3::Zero) {
        LogWarning(Path() + ": Shoot direction not setup. Setup shoot direction in the gun handler editor");
        return {};
    }
    // A shotgun gets `bulletsPerShot` copies of one aim, the other modes a single ray. A negative
    // number has to become 0 here, since as a size it would turn into a huge one.
    std::vector<ShotRay> rays(shotMode == ShotMode::SHOTGUN_SPREAD ? std::max(bulletsPerShot, 0) : 1, Aim());
    if (shotMode != ShotMode::SINGLE_SHOT)
        for (ShotRay& ray : rays)
            ray.direction = VRUtils::GetConeDirection(ray.direction, coneSize);
    return rays;
}

void VRGunHandler::FireRaycast() {
    // Asked once, so that the list is gathered only if somebody listens. An object that several
    // pellets hit is in it once for each, and a miss of all sends an empty list.
    const bool isHeard = VREvent::IsHeard("Shoot");
    ValueList struck;
    for (const ShotRay& ray : RaysOfAShot()) {
        const std::optional<Hit> hit = ray.Cast();
        // First: the hit may take away what was hit.
        if (effects)
            effects->ShowTraceFX(ray, hit);
        if (!hit)
            continue;
        if (isHeard)
            struck.push_back(hit->object);
        Contain(*this, "GUN HANDLER ERROR!! - hurting what it hit", [&] { Strike(*hit, ray); });
    }
    if (isHeard)
        VREvent::Send("Shoot", {Ref<VRGunHandler>(*this), Value(struck)});
}

void VRGunHandler::Strike(const Hit& hit, const ShotRay& ray) {
    if (const Ref<RigidBody> body = hit.collider->Body()) {
        const Ref<DamageableComponent> part = body->object.Get<DamageableComponent>();
        const Ref<GravityGrabbable> liftable = body->object.GetAbove<GravityGrabbable>();
        // Being lifted overrules the part's own multiplier. A force of 10 gives a push of 6, but
        // 0.06 on a lifted body, which would otherwise be shot out of the ray's hold.
        const float share = liftable && liftable->isGrabbed ? PushOfTheLifted
                            : part                          ? part->forceMultiplier
                                                            : 1;
        body->AddForce(ray.direction * (bulletForce * PushOfAShot * share), Push::Impulse);
    }
    // The damage may go to a part behind the hull, while the push and the reported hit stay with
    // what was struck first.
    if (const Ref<ITakeDamage> victim = VictimOf(ray, hit, damageType))
        victim->TakePointDamage(damage, damageType, ray.direction, hit, bulletForce, Instigator(), object);
}

// `damageApplied` also tells a real shot from a replay, which passes 0. A networked projectile is
// created for the former alone; a pooled one flies on each peer, harmless in a replay.
void VRGunHandler::FirePhysical(int damageApplied) {
    const ShotRay ray = Launch();
    // A rocket is one and the same for all, so a replay makes none.
    if (physicalBullet->Get<NetworkView>()) {
        if (damageApplied > 0)
            network->Create(physicalBullet->Name(), ray.origin, Quaternion::Look(ray.direction))
                ->Send("LaunchedBy", Ref<VRGunHandler>(*this));
        return;
    }
    // A pooled copy may still carry the values of an earlier shot, so every field is set, even the
    // decal to null. It is switched on last, when place and settings are complete.
    const Ref<SceneObject> copy = PoolingManager::instance().GetInstance(*physicalBullet);
    VRPhysicalBullet& bullet = *copy->Get<VRPhysicalBullet>();
    bullet.damage = damageApplied;
    bullet.bulletForce = bulletForce;
    bullet.layerMask = layers;
    bullet.bulletDecalPrefab = effects ? effects->bulletDecalPrefab : nullptr;
    bullet.weapon = object;
    bullet.instigator = Instigator();
    copy->transform.SetPlace(ray.origin, Quaternion::Look(ray.direction));
    copy->SetActive(true);
    VREvent::Send("ShootPhysical", getSelfParam());
}
