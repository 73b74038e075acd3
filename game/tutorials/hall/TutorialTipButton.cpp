/*
 * Ties an entry of the index to one lesson: the check mark is set once, on the first frame, from
 * how often that lesson has been completed.
 */
#include "game/tutorials/hall/TutorialTipButton.h"

#include "game/tutorials/OnBoardingManager.h"

void TutorialTipButton::Describe(ClassOf<TutorialTipButton>& it) {
    it.Field("achievementId", &TutorialTipButton::achievementId);
    it.Field("videoClipRef", &TutorialTipButton::videoClipRef);
    it.Field("subtittlesText", &TutorialTipButton::subtittlesText);
    it.Field("deed", &TutorialTipButton::deed);
    it.Field("tutorialCheck", &TutorialTipButton::tutorialCheck);
}

bool TutorialTipButton::IsDone() const {
    const Ref<OnBoardingManager> manager = OnBoardingManager::instance;
    // Without a manager, or for an id it doesn't know, the lesson counts as not done, so the check
    // mark stays off.
    const auto* const lesson = manager ? manager->GetAchivement(achievementId) : nullptr;
    return lesson && lesson->timesCompleted > 0;
}

void TutorialTipButton::OnFirstFrame() {
    tutorialCheck->SetActive(IsDone());
    if (achievementId == 0)
        object.SetActive(false);
}
