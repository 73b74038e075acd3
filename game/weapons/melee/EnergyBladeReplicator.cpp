/*
 * Carries the state of the blade from its owner to the other peers. The controller's two events
 * and a player's arrival all end in Tell, which sends the present state and not the change. On the
 * others it comes in through Show or ForceTurnOff(true), which raise no events, so nothing is
 * echoed.
 */
#include "game/weapons/melee/EnergyBladeReplicator.h"

#include "engine/network/Network.h"
#include "game/weapons/melee/EnergyBlade.h"

void EnergyBladeReplicator::Describe(ClassOf<EnergyBladeReplicator>& it) {
    it.Field("energyBladeController", &EnergyBladeReplicator::energyBladeController);
    it.Remote("BladeChangedNetwork", &EnergyBladeReplicator::BladeChangedNetwork, From::Owner);
    it.Remote("BladeTurnOffNetWork", &EnergyBladeReplicator::BladeTurnOffNetWork, From::Owner);
}

void EnergyBladeReplicator::OnCreated() {
    energyBladeController->OnBladeChanged.Add(*this, [this] { Tell(To::Others); });
    energyBladeController->OnTurnOff.Add(*this, [this] { Tell(To::Others); });
    network->PlayerInScene.Add(*this, [this](int player) { Tell(Receivers::Player(player)); });
}

void EnergyBladeReplicator::Tell(const Receivers& to) {
    using enum EnergyBlade::BladeState;
    const EnergyBlade& blade = *energyBladeController;
    // Each peer hears of a newcomer, but only the owner answers.
    if (!IsMine())
        return;
    if (blade.currentState == Off)
        Call(to, &EnergyBladeReplicator::BladeTurnOffNetWork);
    else
        Call(to, &EnergyBladeReplicator::BladeChangedNetwork, blade.currentState == Sword,
             blade.currentState == WideBlade, blade.canDeflect);
}

void EnergyBladeReplicator::BladeChangedNetwork(bool swordOn, bool bladeOn, bool deflects) {
    using enum EnergyBlade::BladeState;
    energyBladeController->canDeflect = deflects;
    // Sword wins if both flags are set; with neither, the blade goes out.
    energyBladeController->Show(swordOn ? Sword : bladeOn ? WideBlade : Off);
}

void EnergyBladeReplicator::BladeTurnOffNetWork() {
    energyBladeController->ForceTurnOff(true);
}
