/*
 * Fills the panel of a chosen mission and tells what research a win there would bring. RewardOf
 * works that out from the level, the difficulty and the saved wins, and changes nothing on the
 * panel; its result is shown through ShowReward. ExplainReward takes the promise back from the
 * text on the panel, so that text must be set first.
 */
#include "game/menu/campaign/MissionDescriptionPanelController.h"

#include "engine/panels/Dialog.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/match/results/RewardsInfoController.h"
#include "game/menu/campaign/UILevelData.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
#include "game/menu/progression/ResearchTree.h"
#include "game/online/LeaderBoardUIController.h"

void MissionDescriptionPanelController::Describe(ClassOf<MissionDescriptionPanelController>& it) {
    it.Field("picture", &MissionDescriptionPanelController::picture);
    it.Field("txtTitle", &MissionDescriptionPanelController::txtTitle);
    it.Field("txtSubtitle", &MissionDescriptionPanelController::txtSubtitle);
    it.Field("txtMissionDesc", &MissionDescriptionPanelController::txtMissionDesc);
    it.Field("reward", &MissionDescriptionPanelController::reward);
    it.Field("rewardInfo", &MissionDescriptionPanelController::rewardInfo);
    it.Field("score", &MissionDescriptionPanelController::score);
    it.Method("ExplainReward", &MissionDescriptionPanelController::ExplainReward);
}

void MissionDescriptionPanelController::SetMissionDesc(const MatchSettings::LevelsData& level) {
    picture->SetPicture(MultiplayerMenu::instance->GetMapImage(level.sceneName));
    txtTitle->SetText(LocalizationManager::GetText(level.Title()));
    txtSubtitle->SetText(UILevelData::NumberOf(level));
    // The number is set in any case, but is seen only for a level that has a title of its own.
    txtSubtitle->object.SetActive(!level.mapTitle.empty());
    txtMissionDesc->SetText(LocalizationManager::GetText(level.missionLong));
    score->Follow(level.leaderboardID);
}

void MissionDescriptionPanelController::ShowReward(const PlayerReward& promise) {
    reward->SetText(promise.Promise());
    // A promise of 0 hides the text, so there is nothing left to press.
    reward->object.SetActive(promise.amount > 0);
    // The choices beside the explanation go on working, and change what it tells.
    Dialog& explanation = *rewardInfo->object.Get<Dialog>();
    // An open explanation is filled again from the text set above, or closed when there is no
    // reward left to explain.
    if (explanation.IsOpen())
        promise.amount > 0 ? ExplainReward() : explanation.Close();
}

PlayerReward MissionDescriptionPanelController::RewardOf(const MatchSettings::LevelsData& level,
                                                         MatchSettings::Difficulty difficulty) {
    const Ref<GalaxyGameController> galaxy = GalaxyGameController::instance;
    // Waves of the player's own bring no research, and a complete tree has no use for more.
    if (difficulty == MatchSettings::Difficulty::Custom || ResearchTree::IsComplete())
        return {};
    PlayerReward research{"Tech"};
    // The reward by difficulty needs a galaxy that knows the level; a negative index means that it
    // doesn't. Otherwise the amount stays as it began, and just the first win can add to it.
    if (galaxy && galaxy->GetPlanetIndexFromMap(level.sceneName, "") >= 0)
        research = PlayerReward::ForWin(std::string(NameOf(difficulty)),
                                        AppSettings::WasWonAt(difficulty, level.mapName));
    // This goes by a win at any difficulty, so it comes on top once per level: if the difficulty
    // brings 3 and the first win 5, the promise is 8. After a win on Easy, Hard no longer has the
    // 5.
    if (!Saved::Has(AppSettings::CompletedKey(level.mapName)))
        research.amount += level.FirstWinReward().amount;
    return research;
}

void MissionDescriptionPanelController::ExplainReward() {
    // Reads the promise as it is shown, so the explanation agrees with the panel.
    rewardInfo->SetResearchPointsRewardInfo(reward->Get(), "FirstWinReward", "research");
    rewardInfo->object.Get<Dialog>()->Open();
}
