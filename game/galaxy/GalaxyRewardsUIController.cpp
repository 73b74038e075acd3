/*
 * Offers a bonus once three missions are complete and pays it when the button is pressed.
 * SetRewardState shows or hides the offer from the count in AppSettings; ObtainReward pays, clears
 * that count and calls SetRewardState again.
 */
#include "game/galaxy/GalaxyRewardsUIController.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/galaxy/GalaxyReward.h"

namespace {

constexpr int MissionsOfReward = 3;

}  // namespace

void GalaxyRewardsUIController::Describe(ClassOf<GalaxyRewardsUIController>& it) {
    it.Field("txtRewardValue", &GalaxyRewardsUIController::txtRewardValue);
    it.Field("take", &GalaxyRewardsUIController::take);
}

void GalaxyRewardsUIController::OnCreated() {
    take->Pressed.Add(*this, &GalaxyRewardsUIController::ObtainReward);
}

void GalaxyRewardsUIController::SetRewardState() {
    const PlayerReward reward = PlayerReward::ForMissions();
    object.SetActive(AppSettings::instance->currentMissionsComplete >= MissionsOfReward);
    txtRewardValue->SetIcon(reward.Sign());
    txtRewardValue->SetText(reward.Promise());
}

void GalaxyRewardsUIController::ObtainReward() {
    AppSettings& settings = *AppSettings::instance;
    // Taken before Pay, since Tell needs the old experience to notice a new rank.
    const int experienceBefore = settings.totalExpPoints;
    const PlayerReward got = PlayerReward::ForMissions().Pay();
    // Each assignment clears the value in memory and hands the same value to be saved, so the two
    // agree. The count goes to 0 rather than down by three: a fourth mission doesn't count towards
    // the next bonus.
    Saved::Write(AppSettings::currentMissionsCompletedPrefKey, settings.currentMissionsComplete = 0);
    Saved::Write(AppSettings::currentMissionsDifficultiesPrefKey, settings.currentMissionsDifficulties = "");
    Saved::Write(AppSettings::currentMissionsIDPrefKey, settings.currentMissionsIDs = "");
    settings.GetNextReward();
    SoundManager::instance->PlayLootHealth();
    GalaxyReward::Tell(got.Words(), experienceBefore);
    // Last, after the count is cleared and GetNextReward has run: it hides the offer, as 0 is
    // below three.
    SetRewardState();
}
