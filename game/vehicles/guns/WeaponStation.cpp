/*
 * Turns the gunner's trigger pulls into shots that all peers play. Fire decides on the gunner's
 * machine whether a barrel may shoot, and SendFire then calls CannonFireNetworked everywhere,
 * which remembers the gunner and works the turret or launcher. Single shots and missiles are one
 * call each, while the Vulcan is a state, kept in firingLeft and firingRight, that lasts until
 * Cease ends it. OnFrame counts cooling and magazine and follows the triggers; OnLateFrame aims
 * the barrels, slides them home and places the sights.
 */
#include "game/vehicles/guns/WeaponStation.h"

#include "engine/animation/Animator.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/panels/Text.h"
#include "engine/sound/Sounds.h"
#include "game/actors/MayCaller.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/turrets/MissileLauncher.h"
#include "game/actors/turrets/TurretEffectsController.h"
#include "game/actors/turrets/TurretShot.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/guns/GunHandles.h"

namespace {

constexpr float BarrelCooldown = 1, BetweenDoubleShots = 0.2f;
/// A trigger is let go below this.
constexpr float LeastPull = 0.1f;
/// From the foot of the gun.
constexpr float FarthestGunner = 15;

}  // namespace

void VulcanMagazine::Describe(ClassOf<VulcanMagazine>& it) {
    it.Field("firePeriod", &VulcanMagazine::firePeriod);
    it.Field("reloadTimer", &VulcanMagazine::reloadTimer);
}

void WeaponStation::Describe(ClassOf<WeaponStation>& it) {
    // Hold and aim are read from the handles each frame, so they must have been brought up to date
    // first.
    it.RunsAfter<GunHandles>();
    it.Field("weaponType", &WeaponStation::weaponType);
    it.Field("handles", &WeaponStation::handles);
    it.Field("turretController", &WeaponStation::turretController);
    it.Field("launcher", &WeaponStation::launcher);
    it.Field("weapons", &WeaponStation::weapons);
    it.Field("sights", &WeaponStation::sights);
    it.Field("anim", &WeaponStation::anim);
    it.Field("doubleShot", &WeaponStation::doubleShot);
    it.Field("vulcanDamage", &WeaponStation::vulcanDamage);
    it.Field("soloGunDamage", &WeaponStation::soloGunDamage);
    it.Field("missileDamage", &WeaponStation::missileDamage);
    it.Field("magazine", &WeaponStation::magazine);
    it.Field("firingAudioEnd", &WeaponStation::firingAudioEnd);
    it.Field("reloadingAudioClip", &WeaponStation::reloadingAudioClip);
    it.Field("notReadySound", &WeaponStation::notReadySound);
    it.Method("ChangeWeaponType", &WeaponStation::ChangeWeaponType);
    // Any peer may call these two, so their bodies compare the caller with the owner of the
    // gunner's character.
    it.Remote("CannonFireNetworked", &WeaponStation::CannonFireNetworked, From::Anyone);
    it.Remote("StopCannonFireNetworked", &WeaponStation::StopCannonFireNetworked, From::Anyone);
}

void WeaponStation::OnCreated() {
    turretController->manualFire = true;
    turretController->Fired.Add(*this, &WeaponStation::Kick);
    // The rest positions are read once, before a kick can move a barrel. There must be at least
    // two weapons, or at throws.
    for (std::size_t i = 0; i < recoils.size(); ++i)
        recoils[i].rest = weapons.at(i)->transform.LocalPosition();
    for (const Ref<GunHandle>& handle : {handles->leftHandle, handles->rightHandle})
        handle->Pulled.Add(*this, &WeaponStation::Fire);
    network->PlayerInScene.Add(*this, &WeaponStation::TellNewcomer);
}

// ---- The gunner

bool WeaponStation::MayFire() const {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return rig && rig->myCharacter && !rig->IsDead() && handles->IsHeld() && Game::Current()->clock.scale > 0;
}

// Reached by a fresh pull and, for single shots, again from FireOn while the trigger stays pulled.
void WeaponStation::Fire(Ref<VRInteractor> currentHand) {
    if (!MayFire())
        return;
    const bool left = currentHand->IsLeftHand();
    const Barrel barrel = left ? Left : Right;
    // Missiles leave before fireWeaponsEnabled is looked at, so that flag doesn't hold them back.
    // While the launcher cools, a pull falls through to the sound at the end, if the flag is on.
    if (weaponType == WeaponType::Missile && cooling[barrel] <= 0) {
        cooling[barrel] = BarrelCooldown;
        return SendFire(To::All, weaponType, left, !left);
    }
    if (!ZelvorPlayerController::instance->fireWeaponsEnabled)
        return;
    if (weaponType == WeaponType::SoloGun && cooling[barrel] <= 0) {
        // Lets FireOn repeat the shot for as long as this trigger is held.
        goesOn[barrel] = true;
        Start(FireSingly(barrel));
    } else if (weaponType == WeaponType::Vulcan && magazine.IsLoaded())
        SendFire(To::All, weaponType, firingLeft || left, firingRight || !left);
    else
        Play(notReadySound);
}

Routine WeaponStation::FireSingly(Barrel barrel) {
    for (int shots = doubleShot ? 2 : 1; shots > 0 && MayFire() && weaponType == WeaponType::SoloGun;
         --shots) {
        cooling[barrel] = BarrelCooldown;
        SendFire(To::All, WeaponType::SoloGun, barrel == Left, barrel == Right);
        co_await Seconds(BetweenDoubleShots);
    }
}

// For the Vulcan, left and right are the whole state wanted, not a change. If the right barrel
// runs and the left is pulled, both are sent as true, or the right one would stop.
void WeaponStation::SendFire(const Receivers& to, WeaponType type, bool left, bool right) {
    Call(to, &WeaponStation::CannonFireNetworked, ZelvorCharacter::Local()->id, type, left, right);
}

void WeaponStation::StopFire() {
    if (IsFiring())
        Call(To::All, &WeaponStation::StopCannonFireNetworked);
}

void WeaponStation::ChangeWeaponType(int num) {
    // Numbers out of range are ignored, not clamped. Without a launcher the highest is 1, SoloGun.
    if (num < 0 || num > int(launcher ? WeaponType::Missile : WeaponType::SoloGun))
        return;
    // FollowTriggers doesn't look at weaponType, so a running Vulcan would otherwise go on under
    // the new weapon.
    StopFire();
    weaponType = WeaponType(num);
}

float WeaponStation::Readiness(Barrel barrel) const {
    // With 0.25 seconds left to cool this gives 0.75.
    return Clamp01(1 - cooling[barrel] / BarrelCooldown);
}

void WeaponStation::OnFrame() {
    for (float& seconds : cooling)
        seconds = std::max(seconds - FrameTime(), 0.0f);
    // Only the gunner's own peer uses up the magazine; on the others it stays full.
    const bool isFiringHere = IsFiring() && gunner && gunner->IsMine();
    // Comes before FollowTriggers, so that the frame that empties the magazine also ends the fire.
    magazine.Advance(FrameTime(), isFiringHere);
    FireOn();
    // The other peers wait for the gunner's calls. If the gunner is gone or dead, no stop may come
    // any more, so they end the fire themselves.
    if (isFiringHere)
        FollowTriggers();
    else if (!gunner || gunner->IsDead)
        Cease();
}

bool WeaponStation::IsPulledBy(const VRInteractor& hand) const {
    return handles->IsHeldBy(hand) && hand.vrInput->TriggerPressure() >= LeastPull;
}

void WeaponStation::FireOn() {
    for (const Barrel barrel : {Left, Right}) {
        if (!goesOn[barrel])
            continue;
        const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        const Ref<VRInteractor> hand = barrel == Left ? rig.LeftHand : rig.RightHand;
        // Once dropped, by a released trigger, another weapon or a gunner who may not fire, the
        // flag returns only with a new pull.
        goesOn[barrel] = weaponType == WeaponType::SoloGun && MayFire() && IsPulledBy(*hand);
        // Fire would play notReadySound every frame if it were called while the barrel still
        // cools.
        if (goesOn[barrel] && cooling[barrel] <= 0)
            Fire(hand);
    }
}

// Can only take barrels away, since each needs its flag set already; adding one is left to Fire. A
// call goes out only when something changes, not every frame.
void WeaponStation::FollowTriggers() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const bool canFire = MayFire() && magazine.IsLoaded();
    // canFire stands first, so rig is dereferenced only after MayFire has found one.
    const bool left = canFire && firingLeft && IsPulledBy(*rig->LeftHand);
    const bool right = canFire && firingRight && IsPulledBy(*rig->RightHand);
    // This runs only while the Vulcan fires here, so an empty magazine means that it has just run
    // out.
    if (!magazine.IsLoaded())
        Play(reloadingAudioClip);
    if (!left && !right)
        StopFire();
    else if (left != firingLeft || right != firingRight)
        SendFire(To::All, WeaponType::Vulcan, left, right);
}

void WeaponStation::TellNewcomer(int player) {
    // A newcomer missed the call that started the Vulcan. The gunner's peer alone repeats it, or
    // it would arrive once from each peer.
    if (IsFiring() && gunner && gunner->IsMine())
        SendFire(Receivers::Player(player), WeaponType::Vulcan, firingLeft, firingRight);
}

// Runs on each peer when the turret reports a shot; currentSocket tells which barrel it left.
void WeaponStation::Kick() {
    constexpr int Pulse = 90;
    const bool isRapid = turretController->effectType == TurretEffectsController::EffectType::Vulcan;
    Recoil& recoil = recoils.at(std::size_t(turretController->currentSocket));
    // Farther back and forth so fast, the bright barrels would flicker right before the gunner's eyes.
    recoil.back = isRapid ? 0.025f : 0.22f;
    // A single shot's 0.22 metres take 0.44 seconds to close, the Vulcan's 0.025 only 0.025
    // seconds.
    recoil.speed = isRapid ? 1 : 0.5f;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (rig && gunner && gunner->IsMine())
        (turretController->currentSocket == Right ? rig->RightHand : rig->LeftHand)
            ->TriggerHapticPulse(Pulse);
}

void WeaponStation::SlideHome() {
    for (std::size_t i = 0; i < recoils.size(); ++i) {
        Recoil& recoil = recoils[i];
        // The frame that brings back to 0 still sets the exact rest position; from the next one on
        // the barrel is left alone.
        if (recoil.back <= 0)
            continue;
        recoil.back = std::max(recoil.back - recoil.speed * FrameTime(), 0.0f);
        Transform& barrel = weapons[i]->transform;
        // The rest is in the parent's space, so forward is turned by the barrel's local rotation
        // to slide it along its own axis.
        barrel.SetLocalPosition(recoil.rest - barrel.LocalRotation() * Vector3::Forward * recoil.back);
    }
}

// ---- On every peer

void WeaponStation::CannonFireNetworked(int gunnerId, WeaponType type, bool left, bool right) {
    const Ref<ZelvorCharacter> character = ZelvorCharacter::Find(gunnerId);
    const Ref<VehicleSeats> seats = object.Get<VehicleSeats>();
    // With seats, the gunner has to be the driver; without, the caller must be within reach of the
    // gun.
    const bool isAtIt =
        seats ? seats->Driver() == character : MayCaller::Reach(transform.Position(), FarthestGunner);
    // A call that fails here changes nothing: the last gunner and a running Vulcan stay as they
    // were. One that asks for neither barrel is dropped too; stopping has its own call.
    if (!character || character->ownerId != network->Caller().player || left + right == 0 || !IsOn() ||
        !isAtIt)
        return;
    gunner = character;
    const Barrel barrel = right ? Right : Left;
    if (type == WeaponType::Missile) {
        if (!launcher)
            return;
        launcher->currentSocket = barrel;
        // Every peer launches a missile, but only the gunner's carries damage, so a hit counts
        // once.
        return launcher->Launch(nullptr, character->IsMine() ? missileDamage : 0, character->object);
    }

    const bool isVulcan = type == WeaponType::Vulcan;
    // Must come before the flags are cleared below, as Cease does nothing once IsFiring is false:
    // the turret would not be stopped, nor the end sound played.
    if (!isVulcan)
        Cease();
    firingLeft = isVulcan && left;
    firingRight = isVulcan && right;
    using enum TurretEffectsController::EffectType;
    TurretEffectsController& gun = *turretController;
    // One turret serves both weapons, so each shot sets all of this before Fire, or it would go
    // off with the settings of the last.
    gun.effectType = isVulcan ? Vulcan : SoloGun;
    gun.damage = isVulcan ? vulcanDamage : soloGunDamage;
    gun.isProjectileExplosive = !isVulcan;
    gun.shooter = character->object;
    gun.hurts = character->IsMine();
    gun.currentSocket = barrel;
    gun.Fire();
}

void WeaponStation::StopCannonFireNetworked() {
    // A late stop from a former gunner must not end the fire of the one who took over.
    if (gunner && gunner->ownerId == network->Caller().player)
        Cease();
}

void WeaponStation::Cease() {
    constexpr float EndVolume = 0.8f;
    // OnFrame comes here every frame while there is no living gunner; this keeps the end sound to
    // once a burst.
    if (!IsFiring())
        return;
    firingLeft = firingRight = false;
    turretController->Stop();
    Play(firingAudioEnd, EndVolume);
}

void WeaponStation::OnDisabled() {
    if (!object.IsDying())
        Cease();
}

void WeaponStation::OnLateFrame() {
    // The gun itself would go from one barrel to the other.
    if (firingLeft != firingRight)
        turretController->currentSocket = firingRight ? Right : Left;
    if (anim)
        anim->Set("shoot", IsFiring());
    const bool isAimedHere = handles->IsHeldByBoth();
    for (const Ref<SceneObject>& sight : sights)
        sight->SetActive(isAimedHere);

    // Without a target all barrels stay parallel to the handles' direction. With one, each turns
    // from its own place, so that their lines meet there.
    const Vector3 way = handles->AimDirection();
    const std::optional<Vector3> target =
        isAimedHere || IsFiring() ? std::optional(handles->FirstSeen(handles->transform.Position(), way))
                                  : std::nullopt;
    for (const Ref<SceneObject>& weapon : weapons) {
        const Quaternion turn =
            Quaternion::Look(target ? *target - weapon->transform.Position() : way, transform.Up());
        if (!IsNear(turn, weapon->transform.Rotation()))
            weapon->transform.SetRotation(turn);
    }
    // Comes after the turning, because the recoil runs along the barrel's new direction.
    SlideHome();
    // The target is set whenever isAimedHere is true, so it can be dereferenced.
    if (isAimedHere)
        MarkLandings(*target);
}

Vector3 WeaponStation::Landing(Barrel barrel, Vector3 target) const {
    const bool isMissile = weaponType == WeaponType::Missile;
    // Counts on a launcher whenever Missile is chosen, which ChangeWeaponType sees to.
    const Sockets& mouths = isMissile ? static_cast<const Sockets&>(*launcher) : *turretController;
    const Vector3 mouth = mouths.sockets.at(barrel)->transform.Position();
    // Searched no farther than the target, so what stands behind it can't bar the way.
    const std::optional<Hit> hit = TurretShot::FirstMet(mouth, (target - mouth).Normalized(),
                                                        Distance(mouth, target), ZelvorActor::Of(object));
    return hit ? hit->point : target;
}

void WeaponStation::MarkLandings(Vector3 target) {
    // Further off, both eyes see it alike anyway.
    constexpr float FarthestSight = 80;
    // In degrees: less would only make the crosshair tremble.
    constexpr float Parted = 0.5f;
    constexpr float BarredSize = 1.6f;
    const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
    for (const Barrel barrel : {Right, Left}) {
        const Vector3 aim = target - eyes, landing = Landing(barrel, target) - eyes;
        // The angle is taken at the eyes: at 20 metres, half a degree is about 17 centimetres.
        const bool isBarred = Angle(aim, landing) > Parted;
        const Vector3 sight = isBarred ? landing : aim;
        const float distance = std::min(sight.Length(), FarthestSight);
        Transform& mark = sights[barrel]->transform;
        mark.SetPlace(eyes + sight.Normalized() * distance, Quaternion::Look(sight, transform.Up()));
        // Scale grows with distance, so the mark looks equally large near and far. Dividing by the
        // station's own scale keeps that true on an enlarged gun.
        mark.SetLocalScale(Vector3::One * distance * (isBarred ? BarredSize : 1) / transform.WorldScale().x);
        sights[barrel]->GetBelow<Text>()->SetColour(isBarred ? "danger" : "warning");
    }
}

void WeaponStation::Play(const Sound& sound, float volume) const {
    if (!sound.IsNone())
        sounds->PlayAt(sound, handles->transform.Position(), volume, "Weapons");
}
