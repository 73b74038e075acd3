#pragma once

#include <vector>

#include "game/units/TalvecAISystem.h"

/// For units that strike at what runs from them without stopping. The clip of the trigger "Run Attack" calls
/// `TalvecAttackEvent`, like that of any blow.
class UnitRunAttacks : public Component {
public:
    static void Describe(ClassOf<UnitRunAttacks>& it);

    // Set by the template.
    std::vector<UnitTuning::MeleeAttackClass> MeleeRunAttacks{{}};
    /// So many metres before it would stop, the time to the next one counts.
    float RunAttackDistance = 2;
    /// Seconds between two: from the least up to, but not, the most.
    int MinimumRunAttackSpeed = 1, MaximumRunAttackSpeed = 1;

    float RunAttackTimer = 0;

    /// One frame of a chase.
    void Pursue(TalvecAISystem& unit);

private:
    void OnCreated() override { RunAttackSpeed = static_cast<float>(MinimumRunAttackSpeed); }

    float RunAttackSpeed = 0;
};
