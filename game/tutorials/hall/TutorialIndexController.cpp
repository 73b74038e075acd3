#include "game/tutorials/hall/TutorialIndexController.h"

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/hall/GameControllerTutorial.h"

void TutorialIndexController::Describe(ClassOf<TutorialIndexController>& it) {
    it.Field("basicPanel", &TutorialIndexController::basicPanel);
    it.Field("basicPanelText", &TutorialIndexController::basicPanelText);
    it.Field("foot", &TutorialIndexController::foot);
    it.Field("startButton", &TutorialIndexController::startButton);
    it.Field("rangeButton", &TutorialIndexController::rangeButton);
    it.Method("OpenSection", &TutorialIndexController::OpenSection);
    it.Method("Begin", &TutorialIndexController::Begin);
    it.Method("OpenRange", &TutorialIndexController::OpenRange);
    it.Method("Leave", &TutorialIndexController::Leave);
}

void TutorialIndexController::OpenSection(const std::string& section) {
    // Who is placing a building has only missed the ground.
    if (!ZelvorPlayerController::instance->IsPlacing())
        GameControllerTutorial::instance->OpenSection(section);
}

void TutorialIndexController::Begin() {
    GameControllerTutorial::instance->Begin();
}

void TutorialIndexController::OpenRange() {
    GameControllerTutorial::instance->SetPracticeRangeMode();
}

void TutorialIndexController::Leave() {
    CoreSceneLoader::instance->LoadMainMenu();
}

void TutorialIndexController::OnFrame() {
    const Ref<GameControllerTutorial> hall = GameControllerTutorial::instance;
    if (!hall)
        return;
    const std::string words = hall->Words();
    basicPanelText->SetText(words.empty() ? LocalizationManager::GetText("HallFree") : words);
    foot->SetActive(hall->Section().empty());
    startButton->SetText(LocalizationManager::GetText(
        hall->currentStep == GameControllerTutorial::Welcome ? "Start" : "Restart Tutorial"));
    rangeButton->SetActive(GameControllerTutorial::IsRangeOpen());
    ShowSections();
}

void TutorialIndexController::ShowSections() const {
    const GameControllerTutorial& hall = *GameControllerTutorial::instance;
    for (const std::string& section : hall.Sections())
        if (const Ref<SceneObject> entry = basicPanel->FindChild(section)) {
            Button& button = *entry->Get<Button>();
            button.SetLocked(!hall.IsOpen(section));
            button.SetSelected(section == hall.Section());
        }
}
