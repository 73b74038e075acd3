#pragma once

#include "game/units/TalvecAISystem.h"

/// Picks a unit's next attack from its lists, and the clip that goes with it.
class TalvecAICombatManager {
public:
    /// Leaves it in `m_TalvecAIAbility`. Nothing happens for a unit without abilities.
    static void GenerateOffensiveAbility(TalvecAISystem& unit);
    /// By the odds; a harmless one when there are none.
    static UnitTuning::MeleeAttackClass GenerateMeleeAttack(
        const std::vector<UnitTuning::MeleeAttackClass>& attacks);
};
