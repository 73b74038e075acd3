#include "game/tutorials/LessonLine.h"

#include "engine/panels/Text.h"
#include "game/tutorials/Lessons.h"

void LessonLine::Describe(ClassOf<LessonLine>& it) {
    it.Field("line", &LessonLine::line);
}

void LessonLine::OnLateFrame() {
    const std::string words = Lessons::instance ? Lessons::instance->Words() : "";
    line->object.SetActive(!words.empty());
    line->SetText(words);
}
