/*
 * Raises the damage of the gun on the same object and changes its shots for powerUpsTimer seconds.
 * IncreaseDamage remembers the gun's tracer and flashes before it replaces them, and
 * ReturnToDefaultState puts them back, called by the timer, by the next boost or from outside. The
 * remembered values hold good only while isBeingApplied is set.
 */
#include "game/weapons/effects/IncreaseDamagePowerUp.h"

#include "engine/objects/Create.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/guns/GunEffects.h"
#include "game/weapons/guns/VRGunHandler.h"

void IncreaseDamagePowerUp::Describe(ClassOf<IncreaseDamagePowerUp>& it) {
    it.Field("muzzleGlow", &IncreaseDamagePowerUp::muzzleGlow);
    it.Field("powerUpTracer", &IncreaseDamagePowerUp::powerUpTracer);
    it.Field("newPrefab", &IncreaseDamagePowerUp::newPrefab);
    it.Method("IncreaseDamage", &IncreaseDamagePowerUp::IncreaseDamage);
    it.Method("ReturnToDefaultState", &IncreaseDamagePowerUp::ReturnToDefaultState);
}

void IncreaseDamagePowerUp::IncreaseDamage(int factor) {
    // Without this, a second boost would multiply the first and remember the boosted looks as the
    // gun's own. A gun of 10 boosted by 2 and then by 3 goes to 20, back to 10 and then to 30, not
    // to 60.
    ReturnToDefaultState();
    VRGunHandler& gun = *object.Get<VRGunHandler>();
    GunEffects& looks = *object.Get<GunEffects>();
    isBeingApplied = true;
    multiplier = factor;
    // The factor must not be 0, since the end of the boost divides by it.
    gun.damage *= multiplier;
    defaultTracer = looks.tracer;
    defaultFlashes = looks.spawnOnFire;
    if (powerUpTracer)
        looks.tracer = powerUpTracer;
    // The one prefab takes the place of the whole list of flashes.
    if (newPrefab)
        looks.spawnOnFire = {newPrefab};
    if (muzzleGlow)
        effect = Create(*muzzleGlow, {.parent = object, .position = gun.Muzzle()});
    AskPlayer::ShowPowerUp(LocalizationManager::GetText("Damage") + " x" + std::to_string(factor));
    Delay(AppSettings::instance->powerUpsTimer, &IncreaseDamagePowerUp::ReturnToDefaultState);
}

void IncreaseDamagePowerUp::ReturnToDefaultState() {
    // Without a boost under way this does nothing, so a repeated call can't divide the damage
    // twice.
    if (!std::exchange(isBeingApplied, false))
        return;
    // If the boost ends early, its timer would otherwise still run and cut the next one short.
    CancelDelays(&IncreaseDamagePowerUp::ReturnToDefaultState);
    // It may have been fitted anew meanwhile.
    object.Get<VRGunHandler>()->damage /= multiplier;
    GunEffects& looks = *object.Get<GunEffects>();
    looks.tracer = defaultTracer;
    looks.spawnOnFire = defaultFlashes;
    if (effect)
        effect->Destroy();
}
