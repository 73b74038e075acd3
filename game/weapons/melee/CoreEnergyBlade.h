#pragma once

#include "game/weapons/arrows/DrawnWeapon.h"

/// The hilt of the energy blade, as hands and slots know it. Drawing its slide throws a sliver of the blade.
class CoreEnergyBlade : public DrawnWeapon {
public:
    static void Describe(ClassOf<CoreEnergyBlade>& it) { it.Inherits<DrawnWeapon>(); }

    /// Puts the blade out.
    void SetHolster(bool isHolstered) override;

private:
    void OnEnabled() override;

    bool IsDrawKeyHeld() const override;
    void OnDrawKey() override;
};
