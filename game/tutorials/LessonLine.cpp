#include "game/tutorials/LessonLine.h"

#include "engine/panels/Box.h"
#include "engine/panels/Text.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/tutorials/Lessons.h"

void LessonLine::Describe(ClassOf<LessonLine>& it) {
    it.Field("line", &LessonLine::line);
}

void LessonLine::OnLateFrame() {
    const Ref<Lessons> lessons = Lessons::instance;
    const std::string words = lessons && !lessons->IsPanelInView() ? lessons->Words() : "";
    line->object.SetActive(!words.empty());
    line->SetText(words);
    // On a flat screen there is room above all signs in the world. In a headset nobody would look up there.
    constexpr float AboveSigns = 350;
    line->object.Get<Box>()->SetOffset({0, AppSettings::instance->FPSMode ? AboveSigns : 0});
}
