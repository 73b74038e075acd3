#include "game/menu/campaign/MissionDescriptionPanelController.h"

#include "engine/panels/Dialog.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/PlayerReward.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/results/RewardsInfoController.h"
#include "game/menu/campaign/UILevelData.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"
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
    txtSubtitle->object.SetActive(!level.mapTitle.empty());
    txtMissionDesc->SetText(LocalizationManager::GetText(level.missionLong));
    reward->SetText(level.FirstWinReward().Promise());
    reward->object.SetActive(level.FirstWinReward().amount > 0 &&
                             !Contains(AppSettings::instance->completedLevels, level.mapName));
    score->Follow(level.leaderboardID);
}

void MissionDescriptionPanelController::ExplainReward() {
    rewardInfo->SetResearchPointsRewardInfo(reward->Get(), "FirstWinReward", "research");
    rewardInfo->object.Get<Dialog>()->Open();
}
