/*
 * Turns the release of a drawn slide into a shot. On a flat screen DrawByKey moves the same slide
 * that a hand would and then releases it, so the shot itself hangs on SlideReleased alone.
 * ShootArrow unloads the weapon and schedules the reload; ReplayShot enters there directly,
 * without damage, kick or events.
 */
#include "game/weapons/arrows/DrawnWeapon.h"

#include "game/interaction/VREvent.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/arrows/VRArrow.h"
#include "game/weapons/guns/GunEffects.h"
#include "game/weapons/parts/VRGunSlide.h"

namespace {

/// A shorter draw only wastes the arrow; no arm makes a longer one.
constexpr float ShortestDraw = 0.1f, LongestDraw = 2;

}  // namespace

void DrawnWeapon::Describe(ClassOf<DrawnWeapon>& it) {
    it.Inherits<VRGunHandler>();
    it.Field("distanceMultiplier", &DrawnWeapon::distanceMultiplier);
    it.Field("reloadSeconds", &DrawnWeapon::reloadSeconds);
    it.Field("arrowPower", &DrawnWeapon::arrowPower);
    it.Field("fixedArrow", &DrawnWeapon::fixedArrow);
    it.Field("drawSeconds", &DrawnWeapon::drawSeconds);
    it.Field("leastDraw", &DrawnWeapon::leastDraw);
}

void DrawnWeapon::OnCreated() {
    VRGunHandler::OnCreated();
    slide->triggerAlwaysGrabs = true;
    SlideReleased.Add(*this, &DrawnWeapon::SlideReleasedEvent);
    // A weapon dropped in the middle of a key draw has its slide put back without a release, so
    // that no arrow leaves it.
    dropEvent.Add(*this, [this] {
        if (std::exchange(isDrawnByKey, false))
            slide->DrawTo(0);
    });
}

float DrawnWeapon::ArrowDist() const {
    return slide->Pull() * distanceMultiplier;
}

void DrawnWeapon::Step() {
    VRGunHandler::Step();
    if (IsHeldOnScreen())
        DrawByKey();
}

void DrawnWeapon::DrawByKey() {
    const bool isHeld = AskPlayer::MayFire() && IsDrawKeyHeld();
    if (!isDrawnByKey && isHeld && isLoaded) {
        isDrawnByKey = true;
        PlaySound(slidePulled);
        OnDrawKey();
    }
    if (!isDrawnByKey)
        return;
    // With drawSeconds at 0.6, a frame of 0.06 s adds a tenth of the full travel.
    slide->DrawTo(slide->Travel() + FrameTime() / drawSeconds);
    // After a short click the draw goes on by itself up to leastDraw: 0.35 of 0.6 s, so about 0.21
    // s after the press. Losing permission to fire counts as letting go of the key.
    if (isHeld || slide->Travel() < leastDraw)
        return;
    isDrawnByKey = false;
    slide->Release();
}

void DrawnWeapon::SlideReleasedEvent() {
    if (!AskPlayer::Owns(heldBy) || !AskPlayer::MayFire() || !isLoaded)
        return;
    // Set before the events, so that their listeners find the force of this shot.
    shootingForce = ArrowDist();
    VREvent::Send("PreShoot", {Ref<VRGunHandler>(*this), true});
    ShootArrow(shootingForce, damage);
    Kick();
    Fired.Raise();
}

void DrawnWeapon::ReplayShot(float force) {
    // The force is capped at LongestDraw: a told 5 flies like a 2.
    if (object.IsActive())
        ShootArrow(std::min(force, LongestDraw), 0);
}

void DrawnWeapon::ShootArrow(float arrowDist, int damageApplied) {
    // Speed grows from the shortest draw, not from zero: 0.5 gives (0.5 - 0.1) * 100 = 40 with the
    // default arrowPower. At 0.1 or less no arrow is created, yet the effects and the reload below
    // still run.
    if (arrowDist > ShortestDraw) {
        const ShotRay ray = Launch();
        VRArrow::Shoot(*physicalBullet, *this, ray.origin,
                       ray.direction * ((arrowDist - ShortestDraw) * arrowPower), damageApplied);
    }
    object.Get<GunEffects>()->FXOnFire();
    SetLoaded(false);
    Delay(reloadSeconds, &DrawnWeapon::ReLoadWeapon);
}

void DrawnWeapon::ReLoadWeapon() {
    PlaySound(loadMagazine);
    SetLoaded(true);
}

void DrawnWeapon::SetLoaded(bool loaded) {
    isLoaded = loaded;
    if (fixedArrow)
        fixedArrow->SetActive(loaded);
}
