#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"

class Bar;
class Button;
class Drawn;
class VehicleSeats;
class ZelvorActor;

/// What a rider sees in the cabin, whose object this is on: the hull's health, the driver's settings, and the
/// glass, which clears after boarding. Settings that the vehicle has no use for are hidden.
class CockpitPanel : public Component {
public:
    static void Describe(ClassOf<CockpitPanel>& it);

    /// Two buttons in one row, of which one is lit.
    using Choice = std::vector<Ref<Button>>;

    /// At a screen, this player looks down at the cabin's own screens. What lies over the window gives way.
    static bool IsRead();

    // ---- Set by the template

    Ref<Bar> healthBar;
    /// Shown for a moment after a hit.
    Ref<SceneObject> damageEffect, damageTxt;
    /// Shown from a fifth of its health down.
    Ref<SceneObject> ejectTxt;
    Sound ejectAudio;
    /// Smooth and in steps; spaceship and platform; on and off; open and closed.
    Choice turnButtons, flyingButtons, blindersButtons, doorButtons;
    Ref<SceneObject> blinders;
    Ref<Drawn> glassMat;

    // ---- For the buttons

    void ChangeTurnSetting(bool smooth);
    void ChangeFlyingSetting(bool platform);
    void ChangeBlindersVisualization(bool enable);
    void ChangeDoor(bool open);

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnLateFrame() override;

    Routine GlassFade();
    void UpdateHealthBarParams();
    void ShowDamage();
    void HideDamageFX();
    bool IsFailing() const;
    bool IsBelowEyes() const;

    Ref<ZelvorActor> actor;
    Ref<VehicleSeats> seats;
    bool isRead = false;
};
