#pragma once

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// When an alien is shot down, it sends those in the same line of fire to the shooter's flanks.
class BattlefrontCommander : public Component {
public:
    static void Describe(ClassOf<BattlefrontCommander>&) {}

    /// The first of its scene; there may be none.
    static inline Instance<BattlefrontCommander> instance;

    /// On the peer that owns the alien. It acts once a second at most.
    void AlienDied(TalvecAISystem& alien);

private:
    void OnCreated() override;

    double lastReaction = 0;
};
