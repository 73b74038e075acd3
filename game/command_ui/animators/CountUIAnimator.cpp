/*
 * Steps a number towards its end value in a routine and writes each step in the player's language.
 * AnimateText replaces a count under way, and OnDisabled cuts it short; both rely on endValue,
 * which outlives the routine.
 */
#include "game/command_ui/animators/CountUIAnimator.h"

#include <algorithm>

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"

void CountUIAnimator::Describe(ClassOf<CountUIAnimator>& it) {
    it.Field("targetTxt", &CountUIAnimator::targetTxt);
    it.Event("OnAnimationEnded", &CountUIAnimator::OnAnimationEnded);
}

void CountUIAnimator::AnimateText(float initialValue, float finalValue, float seconds, int delta) {
    if (!object.IsActive())
        return;
    endValue = finalValue;
    isCounting = true;
    count.Stop();
    count = Start(Count(initialValue, seconds, static_cast<float>(std::max(delta, 1))));
}

Routine CountUIAnimator::Count(float value, float seconds, float step) {
    // The first wait comes before the first step, so the initial value itself is never written.
    co_await RealSeconds(seconds);
    while (value != endValue) {
        // Held at the end value from either side, so the loop's exact comparison of floats is sure
        // to be met: 900 + 300 becomes 1,000.
        value = value < endValue ? std::min(value + step, endValue) : std::max(value - step, endValue);
        targetTxt->SetText(LocalizationManager::GetNumber(value));
        co_await RealSeconds(seconds);
    }
    targetTxt->SetText(LocalizationManager::GetNumber(endValue));
    isCounting = false;
    OnAnimationEnded.Raise();
}

void CountUIAnimator::OnDisabled() {
    count.Stop();
    // The flag is cleared in the same step, so a counter that is hidden while idle leaves the text
    // alone.
    if (std::exchange(isCounting, false) && targetTxt)
        targetTxt->SetText(LocalizationManager::GetNumber(endValue));
}
