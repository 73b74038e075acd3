/*
 * Gives the hilt a damage of 25 in versus mode, puts the blade out on holstering, and turns a pad
 * press into a throwing move.
 */
#include "game/weapons/melee/CoreEnergyBlade.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/weapons/carrying/HandMoves.h"
#include "game/weapons/melee/EnergyBlade.h"

void CoreEnergyBlade::OnEnabled() {
    constexpr int DamageInVersus = 25;
    DrawnWeapon::OnEnabled();
    if (AppSettings::instance && AppSettings::instance->IsPlayingInVersusMode())
        damage = DamageInVersus;
}

void CoreEnergyBlade::SetHolster(bool isHolstered) {
    // False says that this doesn't come from the network, so the other peers are told too.
    if (isHolstered)
        object.Get<EnergyBlade>()->ForceTurnOff(false);
}

bool CoreEnergyBlade::IsDrawKeyHeld() const {
    // One press is one throw: the arm doesn't wait for the button.
    return heldBy->vrInput->PadPressed() && !object.Get<HandMoves>()->IsPlaying();
}

void CoreEnergyBlade::OnDrawKey() {
    object.Get<HandMoves>()->Play("Throw");
}
