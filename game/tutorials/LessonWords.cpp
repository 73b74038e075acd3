/*
 * Asks each frame whether its lesson is achieved and then empties the text; without a manager or a
 * known lesson the words stay.
 */
#include "game/tutorials/LessonWords.h"

#include "engine/panels/Text.h"
#include "game/tutorials/OnBoardingManager.h"

void LessonWords::Describe(ClassOf<LessonWords>& it) {
    it.Field("lesson", &LessonWords::lesson);
}

void LessonWords::OnFrame() {
    const Ref<OnBoardingManager> manager = OnBoardingManager::instance;
    const auto* const known = manager ? manager->GetAchivement(lesson) : nullptr;
    if (known && known->achieved)
        object.Get<Text>()->SetText("");
}
