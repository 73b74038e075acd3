#pragma once

#include "engine/objects/Component.h"

/// Chooses the level's music where no wave ends, as against a growing hive: combat while aliens are near the
/// player, and calm some time after the last of them.
class BattleMusic : public Component {
public:
    static void Describe(ClassOf<BattleMusic>&) {}

private:
    void OnFrame() override;

    // In game time.
    double nextLook = 0, lastFight = 0;
};
