#include "game/tutorials/LessonLine.h"

#include "engine/panels/Box.h"
#include "engine/panels/Text.h"
#include "game/tutorials/Lessons.h"

void LessonLine::Describe(ClassOf<LessonLine>& it) {
    it.Field("line", &LessonLine::line);
}

void LessonLine::OnLateFrame() {
    const Ref<Lessons> lessons = Lessons::instance;
    const std::string words = lessons && !lessons->IsPanelInView() ? lessons->Words() : "";
    line->object.SetActive(!words.empty());
    line->SetText(words);
    // Above what is announced, and above most signs in the world.
    constexpr float Above = 350;
    line->object.Get<Box>()->SetOffset({0, Above});
}
