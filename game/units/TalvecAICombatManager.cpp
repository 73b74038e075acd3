/*
 * Draws a unit's next ability or melee attack from its tuning lists. The ability is written into
 * the unit itself, whereas the melee attack is returned as a copy.
 */
#include "game/units/TalvecAICombatManager.h"

#include "game/foundation/utilities/Dice.h"

namespace {

template <class Entry>
const Entry& PickByOdds(const std::vector<Entry>& entries, int Entry::* odds) {
    // The draw is used up entry by entry. With odds 1 and 3, a draw of 2 leaves 1 after the first
    // entry and -2 after the second, which is taken. The list must not be empty, as the fallback
    // reads its front.
    int all = 0;
    for (const Entry& entry : entries)
        all += entry.*odds;
    int drawn = dice->Int(0, all);
    for (const Entry& entry : entries)
        if ((drawn -= entry.*odds) < 0)
            return entry;
    return entries.front();
}

}  // namespace

void TalvecAICombatManager::GenerateOffensiveAbility(TalvecAISystem& unit) {
    using Entry = UnitTuning::OffensiveAbilityClass;
    using Pick = UnitTuning::OffensiveAbilityPickTypeEnum;
    const std::vector<Entry>& all = unit.OffensiveAbilities;
    if (all.empty())
        return;
    const Entry* picked = nullptr;
    if (unit.OffensiveAbilityPickType == Pick::Order) {
        // The modulo keeps the index inside a list that is shorter than the stored value.
        const std::size_t index = static_cast<std::size_t>(unit.OffensiveAbilityIndex) % all.size();
        unit.OffensiveAbilityIndex = static_cast<int>((index + 1) % all.size());
        picked = &all[index];
    } else {
        picked = unit.OffensiveAbilityPickType == Pick::Odds ? &PickByOdds(all, &Entry::AbilityOdds)
                                                             : &dice->Pick(all);
    }
    unit.m_TalvecAIAbility = picked->OffensiveAbility;
    unit.CurrentAnimationIndex = picked->AbilityAnimaition;
}

UnitTuning::MeleeAttackClass TalvecAICombatManager::GenerateMeleeAttack(
    const std::vector<UnitTuning::MeleeAttackClass>& attacks) {
    if (attacks.empty())
        return {.MinDamage = 0, .MaxDamage = 0};
    return PickByOdds(attacks, &UnitTuning::MeleeAttackClass::AttackOdds);
}
