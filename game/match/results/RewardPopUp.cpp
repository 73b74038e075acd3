/*
 * Shows one reward as a dialog whose group takes no input for the first second. Dismissing it
 * closes nothing here: the queue above closes the dialog and opens the next.
 */
#include "game/match/results/RewardPopUp.h"

#include "engine/panels/Dialog.h"
#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "game/match/results/RewardQueue.h"

void RewardPopUp::Describe(ClassOf<RewardPopUp>& it) {
    it.Field("rewardText", &RewardPopUp::rewardText);
    it.Method("Dismiss", &RewardPopUp::Dismiss);
}

void RewardPopUp::SetRewardText(const std::string& text) {
    rewardText->SetPlainText(text);
    // The icon sits on this same text, so an empty text hides both.
    rewardText->object.SetActive(!text.empty());
}

void RewardPopUp::SetRewardImage(const std::string& icon) {
    rewardText->SetIcon(icon);
}

void RewardPopUp::Open() {
    constexpr float SecondsToSeeIt = 1;
    object.Get<Dialog>()->Open();
    object.Get<Group>()->SetTakesInput(false);
    Delay(SecondsToSeeIt, &RewardPopUp::TakeAnswers);
}

void RewardPopUp::TakeAnswers() {
    object.Get<Group>()->SetTakesInput(true);
}

void RewardPopUp::Dismiss() {
    object.GetAbove<RewardQueue>()->ShowNextReward();
}
