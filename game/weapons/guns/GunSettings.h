#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "game/actors/DamageType.h"
#include "game/weapons/guns/Recoil.h"

/// What tells one gun from another, but for its looks: a part of `VRGunHandler`, set by the template. Places
/// and directions are seen from the weapon's root, which is where the hand holds it.
struct GunSettings : RecoilSettings {
    static void Describe(ClassOf<GunSettings>& it);

    enum class FiringMode { SEMI_AUTOMATIC, FULLY_AUTOMATIC, BURST, PUMP_OR_BOLT_ACTION, SAFE };
    enum class ShotMode { SINGLE_SHOT, SHOTGUN_SPREAD, MACHINE_GUN_SPREAD };
    enum class FireType { RAYCAST, PHYSICAL };

    /// A `BURST` is three shots. Letting go ends it early, so its `fireRate` should fit a short pull.
    FiringMode firingMode = FiringMode::SEMI_AUTOMATIC;
    ShotMode shotMode = ShotMode::SINGLE_SHOT;
    FireType fireType = FireType::RAYCAST;
    /// Of each ray or bullet.
    int damage = 10;
    DamageType damageType = DamageType::Bullet;
    float bulletForce = 10;
    /// Seconds between the shots of an automatic or a burst; also how long a pump or bolt takes that works
    /// itself.
    float fireRate = 0.1f;
    /// Of `SHOTGUN_SPREAD`.
    int bulletsPerShot = 6;
    /// Degrees by which a spread ray is off at most.
    float coneSize = 2.5f;
    float rayCastRange = 100;
    /// What shots meet or, with the flag, what they pass; all when none is named.
    std::vector<std::string> shootLayers;
    bool ignoreShootLayers = false;
    Vector3 shootOrigin, shootDirection;
    /// The template of a `VRPhysicalBullet`, of a bow's `VRArrow`, or of a shared `GrenadeLauncherMod`.
    Ref<SceneObject> physicalBullet;
    /// Told to other players with each shot; a bow's draw.
    float shootingForce = 0;

    /// Its calibre: it takes loose cartridges of the same one.
    int bulletId = 0;
    /// A cartridge waits between magazine and barrel.
    bool useChamberBullet = true;
    bool ejectCasingOnFire = true;
    /// The spent casing blocks the chamber until then.
    bool ejectCasingOnSlidePull = false;
    bool ejectBulletOnSlidePull = true;
    bool requireMagToShoot = false;
    bool autoEjectEmptyMag = false;

    /// It is thrown any way, not only up.
    bool radialRecoil = false;
    bool bothHandsRequired = false;
    /// Two hands aim it from the second toward the main one, as a bow.
    bool reverseSecondHeld = false;

    Sound fireSound, dryFireSound, slidePulled, slideRelease, loadMagazine, unloadMagazine;
};
