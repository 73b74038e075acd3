/*
 * Fires a mounted gun, either at a steady rate or shot by shot. Fire sets a flag that OnLateFrame
 * turns into shots at the gun's interval, each through FireOnce and then on to the next socket; in
 * manual mode a solo gun's Fire calls FireOnce directly. The damage travels with the TurretShot
 * that is launched.
 */
#include "game/actors/turrets/TurretEffectsController.h"

#include <algorithm>

#include "engine/animation/TurretAim.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/turrets/TurretShot.h"
#include "game/actors/visuals/BriefEffect.h"
#include "game/foundation/utilities/Dice.h"

void TurretEffectsController::Gun::Describe(ClassOf<Gun>& it) {
    it.Field("interval", &Gun::interval);
    it.Field("bullets", &Gun::bullets);
    it.Field("scatter", &Gun::scatter);
    it.Field("flash", &Gun::flash);
    it.Field("shot", &Gun::shot);
    it.Field("sound", &Gun::sound);
    it.Field("volume", &Gun::volume);
}

void TurretEffectsController::Describe(ClassOf<TurretEffectsController>& it) {
    it.Inherits<Sockets>();
    it.Field("effectType", &TurretEffectsController::effectType);
    it.Field("rapidFire", &TurretEffectsController::rapidFire);
    it.Field("singleShot", &TurretEffectsController::singleShot);
    it.Field("damage", &TurretEffectsController::damage);
    it.Field("range", &TurretEffectsController::range);
    it.Field("isProjectileExplosive", &TurretEffectsController::isProjectileExplosive);
    it.Field("manualFire", &TurretEffectsController::manualFire);
    it.Event("Fired", &TurretEffectsController::Fired);
    it.Method("Fire", &TurretEffectsController::Fire);
    it.Method("Stop", &TurretEffectsController::Stop);
    // The muzzles must have been turned for this frame before a shot takes its direction from
    // them.
    it.RunsAfter<TurretAim>();
}

void TurretEffectsController::Fire() {
    // This path skips both the wait and holdsFire, so the caller sets the pace.
    if (manualFire && effectType != EffectType::Vulcan)
        FireOnce();
    else
        isFiring = true;
}

void TurretEffectsController::OnLateFrame() {
    constexpr float ShortestInterval = 0.01f;
    wait -= FrameTime();
    // Several shots may go in one long frame: with an interval of 0.02, a frame of 0.05 and no
    // wait left, wait goes -0.05, -0.03, -0.01, 0.01, which makes three. The shortest interval
    // keeps an interval of 0 from looping forever.
    while (isFiring && !holdsFire && wait <= 0 && FrameTime() > 0) {
        wait += std::max(CurrentGun().interval, ShortestInterval);
        FireOnce();
        AdvanceSocket();
    }
    // Idle time is not saved up, or a gun that starts again would fire a burst.
    wait = std::max(wait, 0.0f);
}

void TurretEffectsController::FireOnce() {
    constexpr float FlashSeconds = 0.8f;
    const Gun& gun = CurrentGun();
    const Transform& muzzle = Socket().transform;
    const Vector2 stray = dice->InCircle() * gun.scatter;
    const Quaternion way = muzzle.Rotation() * Quaternion::Euler({stray.x, stray.y, 0});
    if (gun.flash)
        ShowBriefly(*gun.flash, muzzle.Position(), muzzle.Rotation(), FlashSeconds);
    if (const Ref<SoundSource> source = object.Get<SoundSource>(); source && !gun.sound.IsNone())
        source->PlayOnce(gun.sound, gun.volume, dice->Float(0.96f, 1.04f));
    const Ref<SceneObject> from = turret ? turret : object;
    // A value in hurts overrules ownership. Three bullets of damage 10 go out as one shot of 30.
    TurretShot::Launch(*gun.shot, muzzle.Position(), way, range,
                       {.damage = hurts.value_or(IsMine()) ? damage * gun.bullets : 0,
                        .isExplosive = isProjectileExplosive,
                        .shooter = shooter ? shooter : from,
                        .turret = from});
    Fired.Raise();
}
