#pragma once

#include <deque>
#include <string>

#include "engine/objects/SceneObject.h"

class RewardPopUp;
struct MatchRewards;

/// Shows the pop-ups of the end board one at a time, each until the player dismisses it. They cover the
/// score, which is there again afterwards.
class RewardQueue : public Component {
public:
    static void Describe(ClassOf<RewardQueue>& it);

    Ref<RewardPopUp> levelUnlockedPrefab, campaignCompletePrefab, promotedPrefab, newRecordPrefab,
        rateLevelPrefab, bonusPopUp, unitsUnlockedPrefab, influencePopUp;

    void Add(const MatchRewards& earned);
    /// From now on they are shown.
    void Begin();
    /// May come at any time, also when all others are gone.
    void AddRecord(double score);
    /// Closes the one that is open.
    void ShowNextReward();

private:
    struct Reward {
        Ref<RewardPopUp> rewardPopUp;
        /// Empty for a pop-up that has its own.
        std::string rewardText;
        /// An icon; without one the pop-up keeps its own.
        std::string image;
    };

    void Add(Reward reward);
    void ShowFirst() const;

    bool hasBegun = false;
    /// Once it has begun, the first is open.
    std::deque<Reward> rewards;
};
