#include "game/tutorials/Lessons.h"

#include <algorithm>

#include "engine/sound/SoundSource.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/tutorials/ControlHint.h"

void Lessons::TutorialStep::Describe(ClassOf<TutorialStep>& it) {
    it.Field("instructions", &TutorialStep::instructions);
    it.Field("voiceOver", &TutorialStep::voiceOver);
    it.Field("section", &TutorialStep::section);
    it.Field("completionDetectionDelay", &TutorialStep::completionDetectionDelay);
    it.Field("control", &TutorialStep::control);
    it.Field("controlText", &TutorialStep::controlText);
    it.Field("screenControl", &TutorialStep::screenControl);
    it.Field("canBeSkipped", &TutorialStep::canBeSkipped);
}

void Lessons::Describe(ClassOf<Lessons>& it) {
    it.Field("steps", &Lessons::steps);
    it.Field("voice", &Lessons::voice);
    it.Method("NextStep", &Lessons::NextStep);
    it.Method("SkipStep", &Lessons::SkipStep);
}

void Lessons::SetStep(int step) {
    lesson.Stop();
    stage.Clear();
    ControlHint::Hide();
    currentStep = std::clamp(step, 0, int(steps.size()));
    secondsInStep = 0;
    if (!IsTeaching())
        return;
    Present();
    lesson = Start(Teach(currentStep));
}

void Lessons::Present() {
    const TutorialStep& step = Current();
    if (voice && !step.voiceOver.IsNone())
        voice->Play(step.voiceOver);
    if (!step.controlText.empty())
        ControlHint::Show(step.control, step.controlText, step.screenControl);
}

void Lessons::OnFrame() {
    if (!IsTeaching())
        return;
    secondsInStep += FrameTime();
    if (PlayerCompletedCurrentStep())
        NextStep();
}

bool Lessons::PlayerCompletedCurrentStep() const {
    return IsTeaching() && lesson.IsDone() && secondsInStep >= Current().completionDetectionDelay;
}

void Lessons::SkipStep() {
    if (!IsTeaching())
        return;
    const int skipped = currentStep;
    // Its routine must not see what is put in place now.
    lesson.Stop();
    OnSkipped(skipped);
    NextStep();
}

bool Lessons::MaySkip() const {
    constexpr float Patience = 20;
    return IsTeaching() && Current().canBeSkipped && secondsInStep >= Patience;
}

std::string Lessons::Words() const {
    return IsTeaching() ? LocalizationManager::GetText(Current().instructions) : "";
}
