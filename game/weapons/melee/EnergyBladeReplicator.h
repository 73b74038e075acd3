#pragma once

#include "engine/objects/SceneObject.h"

class EnergyBlade;

/// On the root of the energy blade: tells the others, and all who come later, which form is lit.
class EnergyBladeReplicator : public Component {
public:
    static void Describe(ClassOf<EnergyBladeReplicator>& it);

    Ref<EnergyBlade> energyBladeController;

private:
    void OnCreated() override;

    void Tell(const Receivers& to);
    void BladeChangedNetwork(bool swordOn, bool bladeOn, bool deflects);
    void BladeTurnOffNetWork();
};
