/*
 * Pairs the numbers that hold for every match with the names under which `ClassOf` lists them.
 */
#include "game/foundation/settings/MatchTuning.h"

// The compiler checks the member pointers but not the texts, so renaming a member leaves its text
// as it was. A new member needs its own line here to be listed.
void MatchTuning::Describe(ClassOf<MatchTuning>& it) {
    it.Field("resourcesXSecondCoop", &MatchTuning::resourcesXSecondCoop);
    it.Field("resourcesXSecondVS", &MatchTuning::resourcesXSecondVS);
    it.Field("maxResourcesCoop", &MatchTuning::maxResourcesCoop);
    it.Field("maxResourcesVS", &MatchTuning::maxResourcesVS);
    it.Field("playerRespawnDelay", &MatchTuning::playerRespawnDelay);
    it.Field("playerVSRespawnDelay", &MatchTuning::playerVSRespawnDelay);
    it.Field("ReloadCooldown", &MatchTuning::ReloadCooldown);
    it.Field("StructuresDefaultDespawnTime", &MatchTuning::StructuresDefaultDespawnTime);
    it.Field("CharactersDefaultDespawnTime", &MatchTuning::CharactersDefaultDespawnTime);
    // The one whole number among these; the member pointer carries the type, so the call looks the
    // same as for the others.
    it.Field("distanceBonus", &MatchTuning::distanceBonus);
    it.Field("LastHitDelay", &MatchTuning::LastHitDelay);
    it.Field("PvPUnitHpBonus", &MatchTuning::PvPUnitHpBonus);
    it.Field("teleportEnergy", &MatchTuning::teleportEnergy);
    it.Field("teleportMaxDistance", &MatchTuning::teleportMaxDistance);
    it.Field("snapTurnTriggerThreshold", &MatchTuning::snapTurnTriggerThreshold);
    it.Field("repairCost", &MatchTuning::repairCost);
    it.Field("recycleRatio", &MatchTuning::recycleRatio);
    it.Field("powerUpsTimer", &MatchTuning::powerUpsTimer);
}
