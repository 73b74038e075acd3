/*
 * Turns a match's results into pop-ups shown one at a time. Entries gather in `rewards` and
 * nothing opens until `Begin`; from then on the front entry is the one on screen, and it stays in
 * the queue until `ShowNextReward` closes and removes it.
 */
#include "game/match/results/RewardQueue.h"

#include "engine/panels/Dialog.h"
#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/InfluencePopUpController.h"
#include "game/match/results/MatchRewards.h"
#include "game/match/results/RewardPopUp.h"
#include "game/match/results/UnlockedUnits.h"

void RewardQueue::Describe(ClassOf<RewardQueue>& it) {
    it.Field("levelUnlockedPrefab", &RewardQueue::levelUnlockedPrefab);
    it.Field("campaignCompletePrefab", &RewardQueue::campaignCompletePrefab);
    it.Field("promotedPrefab", &RewardQueue::promotedPrefab);
    it.Field("newRecordPrefab", &RewardQueue::newRecordPrefab);
    it.Field("rateLevelPrefab", &RewardQueue::rateLevelPrefab);
    it.Field("bonusPopUp", &RewardQueue::bonusPopUp);
    it.Field("unitsUnlockedPrefab", &RewardQueue::unitsUnlockedPrefab);
    it.Field("influencePopUp", &RewardQueue::influencePopUp);
}

void RewardQueue::Add(const MatchRewards& earned) {
    // Who has come from the campaign's missions finds it on the board.
    if (earned.influence > 0 && GalaxyGameController::IsFoughtForPlanet()) {
        influencePopUp->object.Get<InfluencePopUpController>()->Prepare(earned.influence);
        Add({influencePopUp, "", ""});
    }
    if (earned.hasCompletedCampaign)
        Add({campaignCompletePrefab, LocalizationManager::GetText("CampaignCompleteStory"), ""});
    const auto isOpened = [&](const AppSettings::LevelsData& level) {
        // A level that is named but can't be played yet gets no notice.
        return level.mapName == earned.unlockedLevel && AppSettings::CanBePlayed(level);
    };
    const std::vector<AppSettings::LevelsData>& levels = AppSettings::instance->levels;
    // What comes together stands on one notice.
    const bool hasUnits = !earned.unlockedUnits.empty();
    std::string alsoNew;
    const auto tell = [&](const Ref<RewardPopUp>& own, const std::string& title, const std::string& what,
                          const std::string& icon) {
        // With new units, an opened level and a promotion become two lines of `alsoNew` instead of
        // two pop-ups.
        if (hasUnits)
            alsoNew += (alsoNew.empty() ? "" : "\n") + LocalizationManager::GetText(title) + " · " + what;
        else
            Add({own, what, icon});
    };
    if (const auto opened = std::ranges::find_if(levels, isOpened); opened != levels.end())
        tell(levelUnlockedPrefab, "Level unlocked", LocalizationManager::GetText(opened->Title()), "");
    for (const PlayerReward& bonus : earned.bonuses)
        Add({bonusPopUp, bonus.Words(), bonus.Sign()});
    if (earned.offersRating)
        Add({rateLevelPrefab, "", ""});
    if (earned.hasPromoted) {
        // The rank is looked up by the new total: 900 before and 150 earned asks for the rank at
        // 1050.
        const AppSettings::Rank& rank =
            AppSettings::instance->GetRank(earned.experienceBefore + earned.experience);
        tell(promotedPrefab, "Promoted!", LocalizationManager::GetText(rank.name), rank.icon.name);
    }
    // This must follow both calls of `tell`, as `alsoNew` is copied into the entry here.
    if (hasUnits) {
        unitsUnlockedPrefab->object.Get<UnlockedUnits>()->Show(earned.unlockedUnits);
        Add({unitsUnlockedPrefab, alsoNew, ""});
    }
}

void RewardQueue::Begin() {
    hasBegun = true;
    if (!rewards.empty())
        ShowFirst();
}

void RewardQueue::AddRecord(double score) {
    Add({newRecordPrefab, LocalizationManager::GetNumber(score), ""});
}

void RewardQueue::Add(Reward reward) {
    rewards.push_back(std::move(reward));
    // A size of 1 means nothing was on screen, so nobody would dismiss a pop-up and bring this
    // one. With 2 or more, the open one leads on to it.
    if (hasBegun && rewards.size() == 1)
        ShowFirst();
}

void RewardQueue::ShowNextReward() {
    // A further dismissal after the last reward does nothing.
    if (rewards.empty())
        return;
    // Closing comes before `pop_front`, which destroys the entry, and before the next opening,
    // which may use the same pop-up.
    rewards.front().rewardPopUp->object.Get<Dialog>()->Close();
    rewards.pop_front();
    if (!rewards.empty())
        ShowFirst();
}

void RewardQueue::ShowFirst() const {
    const Reward& reward = rewards.front();
    // The text is set on showing, not on adding, because several bonuses share `bonusPopUp` and
    // would overwrite each other.
    reward.rewardPopUp->SetRewardText(UpperCase(reward.rewardText));
    if (!reward.image.empty())
        reward.rewardPopUp->SetRewardImage(reward.image);
    reward.rewardPopUp->Open();
}
