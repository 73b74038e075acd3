/*
 * Adds a charged shot to a gun: the trigger is held until the charge is full, then let go. On the
 * owner's copy `FollowTrigger` counts the time, shows the charge, arms the shot and on release
 * calls `InstantiateProjectile` on all copies. Other copies only let the counter run while
 * `charging`, so that their effect grows too. A shot, an early release and a drop all go back to
 * the start through `EndCharge`.
 */
#include "game/weapons/arrows/AK2Controller.h"

#include "engine/maths/Numbers.h"
#include "engine/network/Streamed.h"
#include "engine/sound/SoundSource.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/arrows/VRArrow.h"
#include "game/weapons/fire/ParticleWeaponsReplicator.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRSecondHeld.h"

namespace {

constexpr int ChargedShotTech = 13;
/// An ordinary shot is over before anything of a charge shows.
constexpr float SecondsBeforeCharge = 0.5f;
constexpr int FullChargePulse = 90;

}  // namespace

void AK2Controller::Describe(ClassOf<AK2Controller>& it) {
    it.Field("gunHandler", &AK2Controller::gunHandler);
    it.Field("chargeTime", &AK2Controller::chargeTime);
    it.Field("projectilePower", &AK2Controller::projectilePower);
    it.Field("damage", &AK2Controller::damage);
    it.Field("physicalBullet", &AK2Controller::physicalBullet);
    it.Field("chargeEffect", &AK2Controller::chargeEffect);
    it.Field("audios", &AK2Controller::audios);
    it.Field("shootAudio", &AK2Controller::shootAudio);
    it.Remote("InstantiateProjectile", &AK2Controller::InstantiateProjectile, From::Owner);
}

void AK2Controller::OnCreated() {
    gunHandler->dropEvent.Add(*this, &AK2Controller::EndCharge);
}

void AK2Controller::OnFrame() {
    if (!IsMine())
        shootCounter += charging ? FrameTime() : 0;
    else if (gunHandler->heldBy && AskPlayer::HasResearched(ChargedShotTech))
        FollowTrigger();
    if (!charging)
        return;
    const float progress = Clamp01(shootCounter / chargeTime);
    chargeEffect->transform.SetLocalScale(Vector3::One * progress);
    gunHandler->object.Get<VisualAmmo>()->ShowCharge(progress);
}

// With a `chargeTime` of 2, the effect appears after 0.5 seconds, a quarter grown, and the shot is
// armed after 2. Letting go at 1.9 fires nothing.
void AK2Controller::FollowTrigger() {
    if (!gunHandler->IsTriggerPulled() || gunHandler->BulletsLeft() == 0) {
        if (isArmed && AskPlayer::MayFire()) {
            const ShotRay ray = gunHandler->Launch();
            Call(To::All, &AK2Controller::InstantiateProjectile, ray.origin, ray.direction);
            gunHandler->Kick();
        }
        return EndCharge();
    }
    shootCounter += FrameTime();
    if (shootCounter >= SecondsBeforeCharge && !charging) {
        PlayChargeShoot();
        object.Get<ParticleWeaponsReplicator>()->ChargeShoot();
    }
    // `isArmed` turns true once in a charge, so the hands feel a single pulse and not one on every
    // frame.
    if (shootCounter < chargeTime || std::exchange(isArmed, true))
        return;
    for (const Ref<VRInteractor>& hand : {gunHandler->heldBy, gunHandler->secondHeld->heldBy})
        if (hand)
            hand->TriggerHapticPulse(FullChargePulse);
}

// Fires nothing itself, so a drop with a full charge loses the shot.
void AK2Controller::EndCharge() {
    if (charging && !object.IsDying()) {
        StopChargeShoot();
        object.Get<ParticleWeaponsReplicator>()->StopChargeShoot();
    }
    shootCounter = 0;
    isArmed = false;
}

void AK2Controller::PlayChargeShoot() {
    charging = true;
    // On a copy whose counter stood at 0, the charge starts from where the owner's effect does.
    shootCounter = std::max(shootCounter, SecondsBeforeCharge);
    chargeEffect->SetActive(true);
    for (const Ref<SoundSource>& sound : audios)
        if (sound->IsOn())
            sound->Play();
}

void AK2Controller::StopChargeShoot() {
    charging = false;
    shootCounter = 0;
    chargeEffect->SetActive(false);
    for (const Ref<SoundSource>& sound : audios)
        sound->Stop();
    gunHandler->object.Get<VisualAmmo>()->ShowCharge(std::nullopt);
}

// With a `chargeTime` of 2, a call less than 1 second after the last accepted one is ignored. A
// refused call leaves `lastShot` alone, so it does not hold up the next. Only the owner's arrow
// carries damage, so that one shot does not count again on each copy.
void AK2Controller::InstantiateProjectile(Vector3 origin, Vector3 direction) {
    if (!IsPlausible(origin) || !IsPlausible(direction))
        return;
    // Nobody charges faster; only the word of two shots may come a little closer together.
    const double now = Game::Current()->clock.Now();
    if (now < lastShot + chargeTime / 2)
        return;
    lastShot = now;
    if (shootAudio->IsOn())
        shootAudio->Play();
    VRArrow::Shoot(*physicalBullet, *gunHandler, origin, direction.Normalized() * projectilePower,
                   IsMine() ? damage : 0);
}
