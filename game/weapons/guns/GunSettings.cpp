/*
 * Ties each setting of a gun to the name under which a template gives it. Nothing is checked or
 * worked out here; `VRGunHandler` reads the members as they were set, and a setting that is
 * missing from this list cannot be reached by name.
 */
#include "game/weapons/guns/GunSettings.h"

void GunSettings::Describe(ClassOf<GunSettings>& it) {
    // Recoil is kept in the base, which has its own description, so its fields are not repeated
    // below.
    it.Inherits<RecoilSettings>();
    it.Field("firingMode", &GunSettings::firingMode);
    it.Field("shotMode", &GunSettings::shotMode);
    it.Field("fireType", &GunSettings::fireType);
    // Counts for each ray: six pellets of 10 do 60 if all of them hit.
    it.Field("damage", &GunSettings::damage);
    it.Field("damageType", &GunSettings::damageType);
    it.Field("bulletForce", &GunSettings::bulletForce);
    it.Field("fireRate", &GunSettings::fireRate);
    it.Field("bulletsPerShot", &GunSettings::bulletsPerShot);
    // Without effect for `SINGLE_SHOT`, whose one ray stays on the aim.
    it.Field("coneSize", &GunSettings::coneSize);
    it.Field("rayCastRange", &GunSettings::rayCastRange);
    it.Field("shootLayers", &GunSettings::shootLayers);
    it.Field("ignoreShootLayers", &GunSettings::ignoreShootLayers);
    it.Field("shootOrigin", &GunSettings::shootOrigin);
    // Its length does not matter, but left at zero it makes a raycast gun fire no rays.
    it.Field("shootDirection", &GunSettings::shootDirection);
    it.Field("physicalBullet", &GunSettings::physicalBullet);
    it.Field("shootingForce", &GunSettings::shootingForce);
    it.Field("bulletId", &GunSettings::bulletId);
    it.Field("useChamberBullet", &GunSettings::useChamberBullet);
    it.Field("ejectCasingOnFire", &GunSettings::ejectCasingOnFire);
    it.Field("ejectCasingOnSlidePull", &GunSettings::ejectCasingOnSlidePull);
    it.Field("ejectBulletOnSlidePull", &GunSettings::ejectBulletOnSlidePull);
    it.Field("requireMagToShoot", &GunSettings::requireMagToShoot);
    it.Field("autoEjectEmptyMag", &GunSettings::autoEjectEmptyMag);
    it.Field("radialRecoil", &GunSettings::radialRecoil);
    it.Field("bothHandsRequired", &GunSettings::bothHandsRequired);
    it.Field("reverseSecondHeld", &GunSettings::reverseSecondHeld);
    it.Field("fireSound", &GunSettings::fireSound);
    it.Field("dryFireSound", &GunSettings::dryFireSound);
    it.Field("slidePulled", &GunSettings::slidePulled);
    it.Field("slideRelease", &GunSettings::slideRelease);
    it.Field("loadMagazine", &GunSettings::loadMagazine);
    it.Field("unloadMagazine", &GunSettings::unloadMagazine);
}
