#pragma once

#include "engine/objects/SceneObject.h"

class MissileLauncher;
class TalvecAISystem;

/// The shoulder missiles of the unit on its object, for a target that is ahead and not too near. The master
/// says when one leaves; all peers show it, and the owner's hurts.
class MechMissileController : public Component {
public:
    static void Describe(ClassOf<MechMissileController>& it);

    Ref<MissileLauncher> launcher;
    /// Seconds between two.
    float fireFrequency = 7;
    int damage = 250;

private:
    void OnCreated() override;
    void OnFrame() override;

    void MechFirePhysical(int index);

    Ref<TalvecAISystem> talvecComponent;
    float counter = 0;
};
