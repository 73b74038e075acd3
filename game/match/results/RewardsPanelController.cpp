/*
 * Shows the player's rank and lets the earned amounts count up. `InitPanel` draws the state before
 * the match and starts `CountUp`, which after a short pause runs the counters and the rank side by
 * side. One table ties each counter to its template field and its amount, so that describing,
 * hiding and counting go through the same lines. `ShowRank` remembers the points it drew, from
 * which a change of language redraws the rank.
 */
#include "game/match/results/RewardsPanelController.h"

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/time/Tween.h"
#include "game/command_ui/animators/CountUIAnimator.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/OwnName.h"
#include "game/foundation/user/ShortName.h"

namespace {

// Pointers to members, so that one constant table serves whichever panel and rewards it is applied
// to.
struct EarnedLine {
    const char* field;
    Ref<CountUIAnimator> RewardsPanelController::* counter;
    int MatchRewards::* amount;
    /// Others are hidden when there is nothing.
    bool stays = false;
};

constexpr EarnedLine EarnedLines[] = {
    {"experienceEarned", &RewardsPanelController::experienceEarned, &MatchRewards::experience, true},
    {"mineralsEarned", &RewardsPanelController::mineralsEarned, &MatchRewards::minerals, true},
    {"researchEarned", &RewardsPanelController::researchEarned, &MatchRewards::research},
    {"influenceEarned", &RewardsPanelController::influenceEarned, &MatchRewards::influence},
};

}  // namespace

void RewardsPanelController::Describe(ClassOf<RewardsPanelController>& it) {
    it.Field("nameTxt", &RewardsPanelController::nameTxt);
    it.Field("rankTxt", &RewardsPanelController::rankTxt);
    it.Field("nextRankTxt", &RewardsPanelController::nextRankTxt);
    it.Field("pointsTxt", &RewardsPanelController::pointsTxt);
    it.Field("experienceSlider", &RewardsPanelController::experienceSlider);
    for (const EarnedLine& line : EarnedLines)
        it.Field(line.field, line.counter);
    it.Field("unpublished", &RewardsPanelController::unpublished);
    it.Field("desiredTimeDuration", &RewardsPanelController::desiredTimeDuration);
}

void RewardsPanelController::InitPanel(const MatchRewards& rewards) {
    ShowName();
    // The parent is switched, not the counter, so that the whole line goes.
    for (const EarnedLine& line : EarnedLines)
        (this->*line.counter)->object.Parent()->SetActive(line.stays || rewards.*line.amount > 0);
    unpublished->object.SetActive(rewards.isUnpublished);
    ShowRank(rewards.experienceBefore);
    // Redraws from `shownPoints`, not from the rewards, so a change in the middle of the count
    // doesn't make the rank jump.
    LocalizationManager::OnLanguageChanged->Add(*this, [this] {
        ShowName();
        ShowRank(shownPoints);
    });
    Start(CountUp(rewards));
}

void RewardsPanelController::ShowName() const {
    nameTxt->SetPlainText(ShortName(OwnName()));
}

void RewardsPanelController::ShowInfluence(int earned) const {
    influenceEarned->object.Parent()->SetActive(earned > 0);
}

// Takes the rewards by value, because it goes on after `InitPanel` has returned and a reference
// might then dangle.
Routine RewardsPanelController::CountUp(MatchRewards rewards) {
    co_await RealSeconds(0.5f);
    // All at once, the rank too: they stand when the first news and the ways on appear. A promotion would
    // else be told beside the old rank, and many go then.
    float seconds = 0;
    // The longest count sets the time for the rank, so both end together.
    for (const EarnedLine& line : EarnedLines)
        seconds = std::max(seconds, Count(*(this->*line.counter), rewards.*line.amount));
    StartTween(*this, "Experience", seconds, [this, rewards](float progress) {
        ShowRank(rewards.experienceBefore + RoundToNearest(rewards.experience * double{progress}));
    });
}

// Raises the step until the count fits the desired time. With 0.8 seconds, an amount of 100 gives
// 6.25, so steps of 7, 15 beats and 0.75 seconds. An amount of 5 keeps the least step of 1 and
// takes 0.25 seconds; 0 takes none.
float RewardsPanelController::Count(CountUIAnimator& counter, int amount) const {
    constexpr float Beat = 0.05f;
    const float total = static_cast<float>(amount),
                step = std::max(std::ceil(total * Beat / desiredTimeDuration), 1.0f);
    counter.AnimateText(0, total, Beat, Truncate(step));
    return std::ceil(total / step) * Beat;
}

// The bar measures from zero, not from where the current rank begins: 120 points with the next
// rank at 250 fill 0.48 of it.
void RewardsPanelController::ShowRank(int points) {
    shownPoints = points;
    const AppSettings& settings = *AppSettings::instance;
    const AppSettings::Rank& rank = settings.GetRank(points);
    rankTxt->SetIcon(rank.icon.name);
    rankTxt->SetText(LocalizationManager::GetText(rank.name));

    // The first rank that needs more than the current one, which requires `ranks` to be sorted by
    // rising `minExp`. After 100 in 0, 100, 250 it finds 250; after the last it finds the end,
    // which must not be read.
    const auto next = std::ranges::upper_bound(settings.ranks, rank.minExp, {}, &AppSettings::Rank::minExp);
    const bool hasNext = next != settings.ranks.end();
    experienceSlider->object.SetActive(hasNext);
    nextRankTxt->object.SetActive(hasNext);
    pointsTxt->SetText(LocalizationManager::GetNumber(points) +
                       (hasNext ? " / " + LocalizationManager::GetNumber(next->minExp) : ""));
    if (!hasNext)
        return;
    nextRankTxt->SetIcon(next->icon.name);
    nextRankTxt->SetText(LocalizationManager::GetText(next->name));
    // As the numbers beside it say.
    experienceSlider->SetValue(float(points) / float(next->minExp));
}
