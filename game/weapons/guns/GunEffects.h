#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/weapons/guns/ShotRay.h"

class Animator;
class SoundSource;
class VRGunHandler;
class WorldLine;

/// What is seen and heard of the shots of the gun beside it, on every peer. Nothing is created for a shot
/// once the pools are warm. All fields may be left out.
class GunEffects : public Component {
public:
    static void Describe(ClassOf<GunEffects>& it);

    // ---- Templates
    /// They flare at the muzzle.
    std::vector<Ref<SceneObject>> spawnOnFire;
    float flashScale = 1;
    /// With a `Tracer` that hides at its end.
    Ref<SceneObject> tracer;
    Ref<SceneObject> bulletDecalPrefab;
    /// With a `Casing`.
    Ref<SceneObject> spentBulletPrefab;

    /// Where casings leave, and how fast, as seen from the gun.
    Vector3 loadedBulletPosition, bulletEjectionDirection;
    /// Plays the gun's `fireSound`, each shot over the tail of the last.
    Ref<SoundSource> report;
    /// They play their state "Fire": at every pull of the trigger, and at every shot.
    std::vector<Ref<Animator>> playOnFire, playOnSuccessfulFire;

    /// Drawn from its object to where the gun aims, while that is held.
    Ref<WorldLine> laserPointerLine;
    bool laserPointerEnabled = false;
    void SetLaserPointerEnabled(bool on);

    void PlayOnFire();
    void FXOnFire();
    /// Others' shots leave a mark only where this player would notice it.
    void ShowTraceFX(const ShotRay& ray, const std::optional<Hit>& hit) const;
    /// Left out while frames are missed.
    void EjectCasing() const;

private:
    struct Flare {
        Ref<SceneObject> original, copy;
    };

    void OnCreated() override;
    void OnLateFrame() override;
    void OnDisabled() override;

    /// Of this player's gun every shot is shown; of all others only so many a second.
    bool GetsItsTurn() const;
    SceneObject& FlareOf(Ref<SceneObject> original);
    void PointLaser() const;

    Ref<VRGunHandler> gun;
    std::vector<Flare> flares;
    /// The present shot is seen and heard.
    bool isShown = true;
    /// How the player travels; casings go along, or who runs would never see them.
    Vector3 lastPlace, travel;
};
