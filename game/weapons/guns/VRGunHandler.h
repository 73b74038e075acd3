#pragma once

#include <vector>

#include "game/interaction/VRInteractableItem.h"
#include "game/weapons/guns/GunSettings.h"
#include "game/weapons/guns/ShotRay.h"

class GunEffects;
class VisualAmmo;
class VRAttachmentReceiver;
class VRGunSlide;
class VRLoadableBullet;
class VRMagazine;
class VRSecondHeld;
class WeaponNetManager;
class ZelvorCharacter;

/// A firearm: it turns the trigger into shots, feeds its chamber, hurts what it hits and kicks. It works only
/// on the peer of whoever holds it; `WeaponNetManager` shows its shots to the others.
///
/// On `VREvent` it sends "Action" and "PreShoot" with itself and `hasBullet`, "Shoot" with itself and the
/// objects that it hit, "ShootPhysical" and "SlidePulled" with itself.
class VRGunHandler : public VRInteractableItem, public GunSettings {
public:
    static void Describe(ClassOf<VRGunHandler>& it);

    struct AttachmentPrefabs {
        /// A template or, without `isPrefab`, a part of the gun that never leaves it.
        Ref<SceneObject> attachmentPrefab;
        Ref<VRAttachmentReceiver> attachmentReceiver;
        bool startLoaded = true, isPrefab = true;

        static void Describe(ClassOf<AttachmentPrefabs>& it);
    };

    // ---- Set by the template; all may be left out
    Ref<VRGunSlide> slide;
    Ref<VRSecondHeld> secondHeld;
    /// Attachments name the guns that they fit by this.
    int attachmentId = 0;
    std::vector<AttachmentPrefabs> attachmentPrefabs;

    // ---- Set by the game
    /// It fires without a hand.
    bool aiWeapon = false;
    /// The bot that carries it, and is credited.
    Ref<ZelvorCharacter> heldByCharacter;
    /// The trigger does nothing: during a reload, and while it recharges.
    bool skipShoot = false, fireLock = false;
    /// The muzzle sinks, as for a reload.
    bool isLowered = false;

    // ---- How it is
    /// Set by `SetCurrentMagazine`.
    Ref<VRMagazine> magazine;
    /// In the chamber.
    bool hasBullet = false;
    /// An automatic string is running.
    bool isFiring = false;
    bool usingSecondHeld = false;
    bool weaponIsMine = false;

    /// A shot has left; the trigger was pulled on an empty chamber; a string of shots has ended.
    Event<> Fired, RanDry, CeasedFire;
    /// The slide was pulled fully back; the chamber has not been fed yet.
    Event<> Racked;
    Event<> SlideReleased, MagazineChanged;

    // ---- The trigger
    void ACTION(Ref<VRInteractor> hand) override;
    void ACTIONReleased(Ref<VRInteractor> hand) override;
    void AIAction();
    void AIACTIONReleased();
    void BotAction();
    void TriggerReleased();
    void ToggleFireLock(bool lockFire) { fireLock = lockFire; }
    /// One attempt, whatever the trigger does.
    virtual void Shoot();
    /// What another player's shot looks and sounds like. It hurts and pushes nothing.
    virtual void ReplayShot(float force);
    /// For weapons that read it themselves: this player holds it, may fire, and has the trigger down.
    bool IsTriggerPulled() const;
    /// What the holder feels of a shot: all of it, or the vest's part alone.
    void Kick();
    void ShakeVest() const;

    // ---- The chamber
    /// A pump or bolt has to be pulled before the next shot.
    bool NeedsWorking() const;
    /// None takes it away. It may feed the chamber.
    void SetCurrentMagazine(Ref<VRMagazine> next);
    /// Feeds an empty chamber from the magazine; that of a pump or bolt action only with one of the flags.
    virtual void LoadBullet(bool isSlidePulled, bool onLoad = false);
    /// Takes a loose cartridge into the chamber, or else into the magazine. False when it doesn't fit.
    bool LoadBullet(const VRLoadableBullet& bullet);
    /// Works the action for who has no hand to spare.
    void AutomaticPull();
    void SlidePulled();
    /// Its slide has stayed back after the last shot, and there are cartridges again.
    bool CanReleaseSlide() const;
    /// Lets the slide go, which feeds the chamber.
    virtual void SlideRelease(Ref<VRInteractor> hand);
    virtual void Eject(Ref<VRInteractor> hand);
    bool HasIntegratedMagazine() const;
    /// In magazine and chamber.
    int BulletsLeft() const;

    // ---- In the hand
    bool Pickup(Ref<VRInteractor> hand) override;
    void Drop(bool addControllerVelocity, Ref<VRInteractor> hand = nullptr) override;
    void EnableHover(Ref<VRInteractor> hand = nullptr) override;
    void DisableHover(Ref<VRInteractor> hand = nullptr) override;
    void CheckIK(bool pickingUp, Ref<VRInteractor> hand) override;
    Vector3 GetLocalHeldPosition(Ref<VRInteractor> hand) override;
    Quaternion GetLocalHeldRotation(Ref<VRInteractor> hand) override;
    /// Reads anew whether it is this player's, and shows its counter only then.
    void RefreshOwnership();
    /// This player holds it, by mouse and keys.
    bool IsHeldOnScreen() const;

    // ---- In the world
    Vector3 Muzzle() const;
    Vector3 Barrel() const;
    /// Where a shot would go now: out of the muzzle, or on a screen from the eyes through the crosshair.
    ShotRay Aim() const;
    /// The same for what is seen flying: always out of the muzzle, toward what is aimed at.
    ShotRay Launch() const;
    /// Who is credited with its hits.
    Ref<SceneObject> Instigator() const;

protected:
    void OnCreated() override;
    void Init() override;
    void Step() override;

    virtual void FireRaycast();
    virtual void FirePhysical(int damageApplied);

private:
    void FitAttachments();
    void FollowTrigger();
    bool IsTriggerDown() const;
    bool IsForbidden() const;
    void ClickDry();
    void CeaseFire();
    void Cycle();
    std::vector<ShotRay> RaysOfAShot() const;
    /// Whether nothing that stops a shot stands between that place and where this one begins.
    static bool IsClear(Vector3 from, const ShotRay& ray);
    void Strike(const Hit& hit, const ShotRay& ray);
    Quaternion TwoHandedRotation(VRInteractor& hand) const;

    Ref<GunEffects> effects;
    LayerMask layers = AllLayers;
    Recoil recoil;
    /// From 0 to 1, after `isLowered`.
    float lowering = 0;

    bool triggerHeld = false;
    /// Before the gun was in the hand.
    bool isPulledEarly = false;
    bool hasClicked = false;
    int shotsFiredWhileHeld = 0;
    /// Seconds until an automatic may fire again, or an action has worked itself.
    float untilReady = 0;
    bool hasCasing = false;
};
