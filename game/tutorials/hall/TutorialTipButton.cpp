#include "game/tutorials/hall/TutorialTipButton.h"

#include "game/foundation/settings/Saved.h"
#include "game/tutorials/OnBoardingManager.h"

void TutorialTipButton::Describe(ClassOf<TutorialTipButton>& it) {
    it.Field("achievementId", &TutorialTipButton::achievementId);
    it.Field("videoClipRef", &TutorialTipButton::videoClipRef);
    it.Field("subtitlesText", &TutorialTipButton::subtitlesText);
    it.Field("tutorialCheck", &TutorialTipButton::tutorialCheck);
}

void TutorialTipButton::OnEnabled() {
    const auto* const lesson =
        OnBoardingManager::instance ? OnBoardingManager::instance->GetAchivement(achievementId) : nullptr;
    tutorialCheck->SetActive(lesson && Saved::Has(lesson->titleId));
}
