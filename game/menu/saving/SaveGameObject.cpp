/*
 * Ties each saved name to its member for the two progress records, so that generic code can turn
 * them into JSON and back. The list of loadout entries in the larger record relies on the smaller
 * description. Calls stand in the order in which the fields appear in the text, and the round-trip
 * test compares that text exactly, so moving a line changes the output.
 */
#include "game/menu/saving/SaveGameObject.h"

void SavedLoadout::Describe(ClassOf<SavedLoadout>& it) {
    it.Field("position", &SavedLoadout::position);
    it.Field("itemId", &SavedLoadout::itemId);
}

void SaveGameObject::Describe(ClassOf<SaveGameObject>& it) {
    it.Field("expPoints", &SaveGameObject::expPoints);
    it.Field("totalMinerals", &SaveGameObject::totalMinerals);
    it.Field("totalResearchPoints", &SaveGameObject::totalResearchPoints);
    it.Field("totalInfluencePoints", &SaveGameObject::totalInfluencePoints);
    it.Field("avatarPrefabName", &SaveGameObject::avatarPrefabName);
    it.Field("avatarHeadSkinName", &SaveGameObject::avatarHeadSkinName);
    it.Field("avatarBodySkinName", &SaveGameObject::avatarBodySkinName);
    it.Field("unlockedLevels", &SaveGameObject::unlockedLevels);
    it.Field("unlockedWeapons", &SaveGameObject::unlockedWeapons);
    it.Field("completedLevels", &SaveGameObject::completedLevels);
    it.Field("loadoutList", &SaveGameObject::loadoutList);
    it.Field("favouriteMaps", &SaveGameObject::favouriteMaps);
    it.Field("shownNotifications", &SaveGameObject::shownNotifications);
    it.Field("unlockedTech", &SaveGameObject::unlockedTech);
    it.Field("researchStartDay", &SaveGameObject::researchStartDay);
    it.Field("lastResearchId", &SaveGameObject::lastResearchId);
    it.Field("availableThemes", &SaveGameObject::availableThemes);
    it.Field("introCompleted", &SaveGameObject::introCompleted);
    it.Field("acquiredAchievements", &SaveGameObject::acquiredAchievements);
    it.Field("paidPlanets", &SaveGameObject::paidPlanets);
    it.Field("planetsPaidInFull", &SaveGameObject::planetsPaidInFull);
    // These two say which campaign totalInfluencePoints counts for. A record without them keeps 0
    // and empty, and Apply passes that on as a campaign nobody named.
    it.Field("influenceCampaign", &SaveGameObject::influenceCampaign);
    it.Field("influenceService", &SaveGameObject::influenceService);
}
