/*
 * Binds names to the members of a unit's settings, so that its template can set them. The nested
 * kinds of entry describe themselves first, and the lists of `UnitTuning` are built from them.
 * Nothing is computed or checked here: ranges, pairs and lists that belong together must be kept
 * consistent by whoever writes the template. The names are plain strings, so renaming a member
 * leaves them as they are, and a new member can't be set by that route until it has a line of its
 * own.
 */
#include "game/units/UnitTuning.h"

void TalvecAIAbility::Describe(ClassOf<TalvecAIAbility>& it) {
    it.Field("damage", &TalvecAIAbility::damage);
    it.Field("projectile", &TalvecAIAbility::projectile);
    it.Field("castEffect", &TalvecAIAbility::castEffect);
}

// A structure with one field, so each entry of the list names its relation instead of being a bare
// word.
void UnitTuning::PlayerFactionClass::Describe(ClassOf<PlayerFactionClass>& it) {
    it.Field("RelationTypeRef", &PlayerFactionClass::RelationTypeRef);
}

void UnitTuning::MeleeAttackClass::Describe(ClassOf<MeleeAttackClass>& it) {
    it.Field("AttackAnimaition", &MeleeAttackClass::AttackAnimaition);
    // Both ends are 5 by default. A template that raises only `MinDamage` to 8 would leave a range
    // from 8 down to 5, so set them together.
    it.Field("MinDamage", &MeleeAttackClass::MinDamage);
    it.Field("MaxDamage", &MeleeAttackClass::MaxDamage);
    it.Field("AttackOdds", &MeleeAttackClass::AttackOdds);
}

void UnitTuning::OffensiveAbilityClass::Describe(ClassOf<OffensiveAbilityClass>& it) {
    // Here one description holds another: damage, projectile and effect sit one level below the
    // clip and the odds.
    it.Field("OffensiveAbility", &OffensiveAbilityClass::OffensiveAbility);
    it.Field("AbilityAnimaition", &OffensiveAbilityClass::AbilityAnimaition);
    it.Field("AbilityOdds", &OffensiveAbilityClass::AbilityOdds);
}

void UnitTuning::Describe(ClassOf<UnitTuning>& it) {
    it.Field("AIName", &UnitTuning::AIName);
    // For a summoned helper its own value doesn't last: `UnitSupport` overwrites it with the
    // summoner's.
    it.Field("activeBeforeStart", &UnitTuning::activeBeforeStart);
    it.Field("isAssistant", &UnitTuning::isAssistant);
    it.Field("BehaviorRef", &UnitTuning::BehaviorRef);
    it.Field("ConfidenceRef", &UnitTuning::ConfidenceRef);
    it.Field("CombatTypeRef", &UnitTuning::CombatTypeRef);
    // Keep at least one entry, as the first is the one that counts for players. The default list
    // has one, which is friendly.
    it.Field("PlayerFaction", &UnitTuning::PlayerFaction);
    it.Field("CurrentFaction", &UnitTuning::CurrentFaction);
    // Read together with the next list, place by place, so both need the same length. By default
    // factions 0 and 1 have relation 0, enemy, and faction 2 has relation 2, friendly. The
    // relations are stored as numbers, so reordering `RelationType` would change their meaning.
    it.Field("AIFactionsList", &UnitTuning::AIFactionsList);
    it.Field("FactionRelations", &UnitTuning::FactionRelations);
    it.Field("CautiousSeconds", &UnitTuning::CautiousSeconds);
    it.Field("HealthPercentageToFlee", &UnitTuning::HealthPercentageToFlee);
    it.Field("WanderTypeRef", &UnitTuning::WanderTypeRef);
    it.Field("WaypointTypeRef", &UnitTuning::WaypointTypeRef);
    it.Field("WaypointsList", &UnitTuning::WaypointsList);
    it.Field("CurrentMovementState", &UnitTuning::CurrentMovementState);
    it.Field("WalkSpeed", &UnitTuning::WalkSpeed);
    it.Field("RunSpeed", &UnitTuning::RunSpeed);
    it.Field("StoppingDistance", &UnitTuning::StoppingDistance);
    it.Field("FollowingStoppingDistance", &UnitTuning::FollowingStoppingDistance);
    it.Field("WanderRadius", &UnitTuning::WanderRadius);
    it.Field("MinimumWaitTime", &UnitTuning::MinimumWaitTime);
    it.Field("MaximumWaitTime", &UnitTuning::MaximumWaitTime);
    it.Field("AngleToTurn", &UnitTuning::AngleToTurn);
    it.Field("UseAIAvoidance", &UnitTuning::UseAIAvoidance);
    it.Field("CanFlyRef", &UnitTuning::CanFlyRef);
    it.Field("PreferredFlightHeight", &UnitTuning::PreferredFlightHeight);
    it.Field("PreferredAttackHeight", &UnitTuning::PreferredAttackHeight);
    it.Field("MaxFlightHeight", &UnitTuning::MaxFlightHeight);
    it.Field("DetectionTypeRef", &UnitTuning::DetectionTypeRef);
    it.Field("PickTargetMethodRef", &UnitTuning::PickTargetMethodRef);
    it.Field("DetectionFrequency", &UnitTuning::DetectionFrequency);
    // By default it notices at 25 metres and chases to 45, which leaves 20 metres between finding
    // a target and giving it up.
    it.Field("DetectionRadius", &UnitTuning::DetectionRadius);
    it.Field("MaxChaseDistance", &UnitTuning::MaxChaseDistance);
    it.Field("fieldOfViewAngle", &UnitTuning::fieldOfViewAngle);
    // These three replace the ones above, so smaller values would make a hit dull its senses. The
    // defaults grow: 25 to 50 metres, 45 to 120 metres, 270 to 360 degrees.
    it.Field("ExpandedDetectionRadius", &UnitTuning::ExpandedDetectionRadius);
    it.Field("ExpandedChaseDistance", &UnitTuning::ExpandedChaseDistance);
    it.Field("ExpandedFieldOfViewAngle", &UnitTuning::ExpandedFieldOfViewAngle);
    it.Field("triggerLineOfSight", &UnitTuning::triggerLineOfSight);
    // Matters only with the switch above. At the default 6 metres and 270 degrees, an enemy right
    // behind it is noticed at 5 metres but not at 10.
    it.Field("triggerMinDetectionRadius", &UnitTuning::triggerMinDetectionRadius);
    it.Field("UseNonAITagRef", &UnitTuning::UseNonAITagRef);
    it.Field("DeathDelayMin", &UnitTuning::DeathDelayMin);
    it.Field("DeathDelayMax", &UnitTuning::DeathDelayMax);
    it.Field("TargetObstructedActionRef", &UnitTuning::TargetObstructedActionRef);
    it.Field("ObstructionDetectionUpdateSeconds", &UnitTuning::ObstructionDetectionUpdateSeconds);
    it.Field("ObstructionSeconds", &UnitTuning::ObstructionSeconds);
    // Layers are given by name, so a layer that is renamed must be renamed here too.
    it.Field("ObstructionDetectionLayerMask", &UnitTuning::ObstructionDetectionLayerMask);
    it.Field("WeaponTypeRef", &UnitTuning::WeaponTypeRef);
    it.Field("EnableBothWeaponTypes", &UnitTuning::EnableBothWeaponTypes);
    // The default of 8 lies between the 2 of `AttackDistance` and the 25 of
    // `RangedAttackDistance`, so there is room for both ways of fighting.
    it.Field("SwitchWeaponTypesDistance", &UnitTuning::SwitchWeaponTypesDistance);
    it.Field("SwitchWeaponTypesCooldown", &UnitTuning::SwitchWeaponTypesCooldown);
    it.Field("AttackDistance", &UnitTuning::AttackDistance);
    it.Field("RangedAttackDistance", &UnitTuning::RangedAttackDistance);
    it.Field("AttackHeight", &UnitTuning::AttackHeight);
    it.Field("MaxDamageAngle", &UnitTuning::MaxDamageAngle);
    it.Field("MaxFiringAngle", &UnitTuning::MaxFiringAngle);
    // Higher numbers make it attack less often: 1 and 3 mean a second to three between attacks.
    it.Field("MinimumAttackSpeed", &UnitTuning::MinimumAttackSpeed);
    it.Field("MaximumAttackSpeed", &UnitTuning::MaximumAttackSpeed);
    // The default of 0.8 fits into the 1 second between attacks and leaves 0.2 in which it may
    // move.
    it.Field("AttackLength", &UnitTuning::AttackLength);
    // In `EnableDisable` the first value, 0, means on, while in `YesOrNo` it means no. Mind this
    // when a number is used in place of the word.
    it.Field("AttackOnArrival", &UnitTuning::AttackOnArrival);
    it.Field("masterSyncAttack", &UnitTuning::masterSyncAttack);
    it.Field("customWeapon", &UnitTuning::customWeapon);
    it.Field("HasAim", &UnitTuning::HasAim);
    it.Field("MeleeAttacks", &UnitTuning::MeleeAttacks);
    it.Field("RandomizeDamageRef", &UnitTuning::RandomizeDamageRef);
    it.Field("UseCriticalHits", &UnitTuning::UseCriticalHits);
    it.Field("CritChance", &UnitTuning::CritChance);
    // Counts only when critical hits are on. With 2, a blow of 5 becomes 10.
    it.Field("CritMultiplier", &UnitTuning::CritMultiplier);
    it.Field("SentRagdollForceAmount", &UnitTuning::SentRagdollForceAmount);
    // Empty by default, unlike the melee list, so a shooter's template has to fill it.
    it.Field("OffensiveAbilities", &UnitTuning::OffensiveAbilities);
    it.Field("OffensiveAbilityPickType", &UnitTuning::OffensiveAbilityPickType);
    it.Field("UseAggro", &UnitTuning::UseAggro);
    it.Field("TotalAggroHits", &UnitTuning::TotalAggroHits);
    it.Field("AggroActionRef", &UnitTuning::AggroActionRef);
    it.Field("UseRage", &UnitTuning::UseRage);
    it.Field("MaxRageHits", &UnitTuning::MaxRageHits);
    it.Field("RefillHealthType", &UnitTuning::RefillHealthType);
    // For `OverTime` alone. At 5 a second, 100 lost points take 20 seconds to come back.
    it.Field("HealthRefilledPerSecond", &UnitTuning::HealthRefilledPerSecond);
    it.Field("allowsBonusHits", &UnitTuning::allowsBonusHits);
    it.Field("DeathTypeRef", &UnitTuning::DeathTypeRef);
    it.Field("TotalDeathAnimations", &UnitTuning::TotalDeathAnimations);
    // `UnitSupport` reads this point, and `UnitVoice` the hit effect's, without asking whether it
    // is set. They rely on the unit's own object standing in.
    it.Field("HitPointTransform", &UnitTuning::HitPointTransform);
    it.Field("HeadTransform", &UnitTuning::HeadTransform);
    it.Field("HitEffectTransform", &UnitTuning::HitEffectTransform);
    it.Field("RangedAttackTransform", &UnitTuning::RangedAttackTransform);
    it.Field("muzzleBone", &UnitTuning::muzzleBone);
    it.Field("hasTwinGuns", &UnitTuning::hasTwinGuns);
    // Nothing has to stand in for this one, so whoever reads it must test it first.
    it.Field("preferredTargetPoint", &UnitTuning::preferredTargetPoint);
    it.Field("FootStepSounds", &UnitTuning::FootStepSounds);
    it.Field("WalkFootstepVolume", &UnitTuning::WalkFootstepVolume);
}
