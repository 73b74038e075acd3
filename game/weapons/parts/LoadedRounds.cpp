/*
 * Each frame shows the first `BulletsLeft()` rounds: with 2 left of 6, those at 0 and 1.
 */
#include "game/weapons/parts/LoadedRounds.h"

#include "game/weapons/guns/VRGunHandler.h"

void LoadedRounds::Describe(ClassOf<LoadedRounds>& it) {
    it.Field("rounds", &LoadedRounds::rounds);
}

void LoadedRounds::OnFrame() {
    const int left = object.Get<VRGunHandler>()->BulletsLeft();
    for (int i = 0; i < std::ssize(rounds); ++i)
        rounds[i]->SetActive(i < left);
}
