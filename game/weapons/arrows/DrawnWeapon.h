#pragma once

#include "game/weapons/guns/VRGunHandler.h"

/// A weapon that shoots when its slide is drawn and let go: the further, the faster. It reloads by itself.
/// At a flat screen a button draws it. The base of `CoreBow` and `CoreEnergyBlade`.
class DrawnWeapon : public VRGunHandler {
public:
    static void Describe(ClassOf<DrawnWeapon>& it);

    float distanceMultiplier = 1;
    float reloadSeconds = 0.5f;
    /// Metres a second for each metre that it is drawn beyond the first tenth.
    float arrowPower = 100;
    /// Shown while it is loaded; may be none.
    Ref<SceneObject> fixedArrow;
    /// At a flat screen: how long a full draw takes, and the share of it that a short click still gets.
    float drawSeconds = 0.6f, leastDraw = 0.35f;

    bool isLoaded = true;

    /// How far it is drawn.
    float ArrowDist() const;
    void ShootArrow(float arrowDist, int damageApplied);
    void ReplayShot(float force) override;

protected:
    void OnCreated() override;
    void Step() override;

    /// The button that draws it at a flat screen.
    virtual bool IsDrawKeyHeld() const = 0;
    virtual void OnDrawKey() {}

private:
    void DrawByKey();
    void SlideReleasedEvent();
    void ReLoadWeapon();
    void SetLoaded(bool loaded);

    bool isDrawnByKey = false;
};
