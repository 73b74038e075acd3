#pragma once

#include <array>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"
#include "game/vehicles/guns/VulcanMagazine.h"

class Animator;
class GunHandles;
class MissileLauncher;
class TurretEffectsController;
class VRInteractor;
class ZelvorCharacter;

/// The two barrels of a cannon, turret, mech or vehicle: each hand's trigger fires the one on its side. Its
/// object has a network view.
///
/// Cooling and the magazine are the gunner's business. All peers play the shots, and the gunner's hurt.
class WeaponStation : public Component {
public:
    static void Describe(ClassOf<WeaponStation>& it);

    enum class WeaponType { Vulcan, SoloGun, Missile };
    /// As the sockets of gun and launcher are numbered.
    enum Barrel { Right, Left };

    // ---- Set by the template

    WeaponType weaponType = WeaponType::Vulcan;
    Ref<GunHandles> handles;
    Ref<TurretEffectsController> turretController;
    /// Without one, missiles are not on offer.
    Ref<MissileLauncher> launcher;
    /// Barrels, which shots throw back, and then launchers; they point at what is aimed at.
    std::vector<Ref<SceneObject>> weapons;
    /// For the gunner, by barrel: each marks where its shot would land. They are the halves of one crosshair,
    /// and the one of a barrel whose way is barred lies apart, red.
    std::vector<Ref<SceneObject>> sights;
    /// Is told "shoot" while the Vulcan runs; may be none.
    Ref<Animator> anim;
    /// A pull lets two single shots go.
    bool doubleShot = false;
    int vulcanDamage = 10, soloGunDamage = 100, missileDamage = 100;
    VulcanMagazine magazine;
    Sound firingAudioEnd, reloadingAudioClip, notReadySound;

    /// As the gunner.
    void Fire(Ref<VRInteractor> currentHand);
    void StopFire();
    /// By the number of a `WeaponType`.
    void ChangeWeaponType(int num);

    /// The Vulcan runs.
    bool IsFiring() const { return firingLeft || firingRight; }
    /// From 0 after a single shot to 1 when that barrel can fire again.
    float Readiness(Barrel barrel) const;

private:
    /// How far a barrel is behind its rest, in metres, and how fast it returns.
    struct Recoil {
        Vector3 rest;
        float back = 0, speed = 0;
    };

    void OnCreated() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisabled() override;

    bool MayFire() const;
    bool IsPulledBy(const VRInteractor& hand) const;
    /// With single shots, from barrels whose trigger stays pulled.
    void FireOn();
    Routine FireSingly(Barrel barrel);
    void FollowTriggers();
    void SendFire(const Receivers& to, WeaponType type, bool left, bool right);
    void TellNewcomer(int player);
    /// Where a shot from this barrel, or launcher, would go off that is aimed at the target.
    Vector3 Landing(Barrel barrel, Vector3 target) const;
    void MarkLandings(Vector3 target);
    void Kick();
    void SlideHome();
    void Play(const Sound& sound, float volume = 1) const;

    // On every peer.
    void CannonFireNetworked(int gunnerId, WeaponType type, bool left, bool right);
    void StopCannonFireNetworked();
    void Cease();

    /// Who has fired last.
    Ref<ZelvorCharacter> gunner;
    bool firingLeft = false, firingRight = false;
    /// Seconds until each barrel is ready.
    std::array<float, 2> cooling{};
    std::array<bool, 2> goesOn{};
    std::array<Recoil, 2> recoils;
};
