#pragma once

#include "engine/time/Routine.h"
#include "game/weapons/explosives/Charge.h"

class TalvecAISystem;

/// Lets the alien beside it blow up when it attacks or is killed, which is its end. Its owner's peer deals
/// the damage.
class BugBomb : public Component, public Charge {
public:
    static void Describe(ClassOf<BugBomb>& it);

    /// Small bugs that it leaves behind, two at most.
    int childs = 0;
    Ref<SceneObject> bugBody;

private:
    void OnCreated() override;

    void ExplodeByProximity();
    void ExplodeBug();
    Routine SpawnChilds();

    Ref<TalvecAISystem> bug;
};
