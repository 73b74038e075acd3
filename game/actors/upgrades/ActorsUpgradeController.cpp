/*
 * Takes the share from the unit's first offensive ability and, unless its weapon type is Ranged,
 * from its first melee attack; an empty list leaves that bonus as it was.
 */
#include "game/actors/upgrades/ActorsUpgradeController.h"

#include "engine/maths/Numbers.h"
#include "game/units/TalvecAISystem.h"

void ActorsUpgradeController::ApplyDamageResearch(float share) {
    const TalvecAISystem& unit = *actor->talvecRef;
    if (!unit.OffensiveAbilities.empty())
        upgradedDamage = Truncate(share * float(unit.OffensiveAbilities.front().OffensiveAbility.damage));
    if (unit.WeaponTypeRef != UnitTuning::WeaponType::Ranged && !unit.MeleeAttacks.empty())
        upgradedMeleeDamage = Truncate(share * float(unit.MeleeAttacks.front().MinDamage));
}
