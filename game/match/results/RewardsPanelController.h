#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/match/results/MatchRewards.h"

class Bar;
class CountUIAnimator;
class Text;

/// The player's rank, and what the match has brought. The numbers count up before anything else happens on
/// the board, and the bar grows with the experience, on into a new rank. It only shows; all is paid already.
class RewardsPanelController : public Component {
public:
    static void Describe(ClassOf<RewardsPanelController>& it);

    // ---- Set by the template

    Ref<Text> nameTxt, rankTxt, nextRankTxt, pointsTxt;
    Ref<Bar> experienceSlider;
    /// Each stands directly in its line.
    Ref<CountUIAnimator> experienceEarned, mineralsEarned, researchEarned, influenceEarned;
    /// Says why a win has brought nothing.
    Ref<Text> unpublished;
    /// Seconds that a count takes at most.
    float desiredTimeDuration = 0.8f;

    void InitPanel(const MatchRewards& rewards);
    /// The player may choose one meanwhile.
    void ShowName() const;
    /// With none, its line is hidden.
    void ShowInfluence(int earned) const;

private:
    Routine CountUp(MatchRewards rewards);
    /// Returns how many seconds it takes.
    float Count(CountUIAnimator& counter, int amount) const;
    void ShowRank(int points);

    int shownPoints = 0;
};
