#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class Bar;
class Picture;
class Text;
class VRGunHandler;

/// The counter on the gun beside it, and the ways in which that gun is reloaded.
///
/// Most players refill it: by pointing it down or lowering it, by pulling the slide, by a key, or by waiting.
/// Who has chosen the manual method changes real magazines, which hold twice as much and hit half as hard
/// again.
class VisualAmmo : public Component {
public:
    static void Describe(ClassOf<VisualAmmo>& it);

    /// What a piece of research does for this gun.
    struct Upgrade {
        int tech = 0;
        int extraBullets = 0;
        int damagePercent = 100;
        /// Its `cooldownOverride` from then on, unless 0.
        float reloadSeconds = 0;

        static void Describe(ClassOf<Upgrade>& it);
    };

    // ---- Set by the template. A gun may have no counter.
    Ref<SceneObject> ammoGameobject;
    Ref<Text> leftBulletsText, stateText;
    Ref<Bar> radialBar;
    Ref<Picture> background;
    /// The template of its spare magazines, or of a loose cartridge.
    Ref<SceneObject> magazine;
    /// Where `SpawnNewMagazine` puts one.
    Ref<SceneObject> magazineSpawnPosition;
    std::vector<Upgrade> upgrades;

    /// The gesture works.
    bool infiniteReload = true;
    bool manualAllowed = false;
    bool lockSlideInManual = true;
    /// It has no gesture, and reloads by itself when it is empty, which takes time.
    bool hasReloadCooldown = false;
    /// Seconds; below 0, those of the settings.
    float cooldownOverride = -1;
    /// The gesture takes that time too, and a pull of the slide gives one cartridge.
    bool automaticReloadDelayOverride = false;
    /// Seconds that the key takes: about those of the gesture.
    float keyReloadTime = 0.8f;
    /// It recharges after every shot.
    bool shootCooldown = false;
    float shootCooldownTimer = 1;

    // ---- How it is
    bool manualReload = false;
    bool reloadWithSlide = true;
    bool reloading = false, recharging = false;

    /// What the counter shows: all that the gun can fire.
    int leftBullets() const;
    /// It is empty and not being reloaded, and neither loads itself nor takes real magazines.
    bool IsForHolderToReload() const;

    /// For a player who has chosen another way of reloading, or has come to the screen or from there. The gun
    /// keeps what is in it.
    void FitReloading();
    /// What the reload key does; nothing while the gun is full or reloading.
    void Reload();
    /// At once. `isAutomatic` also works the action, which a hand on the slide does otherwise.
    void AutoReload(bool isAutomatic, bool justOneBullet = false);
    /// Only with the manual method.
    void EjectMagazine();
    /// Lays out a spare, unless one is there still.
    void SpawnNewMagazine();
    void ShowUI(bool visible);
    /// From 0 to 1, in the place of the count; none brings that back.
    void ShowCharge(std::optional<float> progress);
    void ChangeCounterColorScheme(int schemeId);

private:
    void OnCreated() override;
    void OnFirstFrame() override { InitWeaponReloadSystem(); }
    void OnFrame() override;

    void InitWeaponReloadSystem();
    void SetCorrectAmmo();
    void InsertMagazine();
    void OnFired();
    void OnRanDry();
    void OnSlidePulled();
    void EndRecharge();
    void WatchGesture();
    bool HasRoom() const;
    bool IsReloadDelayed() const;
    float CooldownLength() const;
    void StartCoolDown(float seconds);
    /// From 0 to 1, of the reload or recharge.
    float Progress() const;
    void Refresh();

    Ref<VRGunHandler> gunHandler;
    bool initialized = false;
    /// What the template said of `infiniteReload`.
    bool hasGesture = true;
    bool canAutoReload = true;
    /// In game time.
    double lastShot = 0;
    /// In game time, so that a wait goes on while the gun is put away.
    double waitBegan = 0;
    float waitLength = 1;
    int shownBullets = -1;
    bool showsCharge = false;
};
