#pragma once

#include "engine/objects/Component.h"

/// On the hub: sees to it that no wave lasts for ever. Once all of it have come, and neither they nor anybody
/// else has been hurt for a long time, those that are left perish. They are lost where no player finds them,
/// or go for what they can't reach. What a hive has bred lives on, since no wave waits for it.
class Stragglers : public Component {
public:
    static void Describe(ClassOf<Stragglers>& it);

    /// In seconds: longer than the longest way to a base.
    float patience = 120;

private:
    void OnFirstFrame() override;
    void Look();
    /// Nothing is to come, and somebody is left.
    static bool IsWaveWaiting();
    /// Has anybody lost health since the last look?
    bool IsFought();

    int healthOfAliens = 0, healthOfOthers = 0;
    float quietSeconds = 0;
};
