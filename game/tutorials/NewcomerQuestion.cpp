/*
 * Holds back a step that leads to other players until a newcomer has answered a question.
 * AskBefore runs the step at once for everyone else, or stores it and opens the dialog. PlayAtOnce
 * then runs what was stored, while LearnByPlaying visits the intro scene without running it.
 * Opening the Join section asks too, with an empty step.
 */
#include "game/tutorials/NewcomerQuestion.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/menu/MainMenuController.h"

void NewcomerQuestion::Describe(ClassOf<NewcomerQuestion>& it) {
    it.Field("question", &NewcomerQuestion::question);
    it.Method("LearnByPlaying", &NewcomerQuestion::LearnByPlaying);
    it.Method("PlayAtOnce", &NewcomerQuestion::PlayAtOnce);
}

bool NewcomerQuestion::IsNewcomer() {
    return !Saved::Has(AppSettings::hasCompledIntroPrefKey) && AppSettings::instance->totalExpPoints == 0;
}

void NewcomerQuestion::OnFirstFrame() {
    MainMenuController::instance->SectionOpened.Add(*this, &NewcomerQuestion::OnSectionOpened);
}

void NewcomerQuestion::OnSectionOpened() {
    question->Close();
    if (MainMenuController::instance->currentSection == MainMenuController::Section::Join)
        AskBefore([] {});
}

void NewcomerQuestion::AskBefore(std::function<void()> next) {
    if (!instance || !IsNewcomer())
        return next();
    instance->next = std::move(next);
    instance->question->Open();
}

void NewcomerQuestion::LearnByPlaying() {
    question->Close();
    MainMenuController::instance->Visit(CoreSceneLoader::RescueIntroScene);
}

void NewcomerQuestion::PlayAtOnce() {
    Saved::Write(AppSettings::hasCompledIntroPrefKey, 1);
    question->Close();
    // Swapping in an empty step before the call means a second press repeats nothing.
    std::exchange(next, [] {})();
}
