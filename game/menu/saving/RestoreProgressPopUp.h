#pragma once

#include "engine/panels/Dialog.h"
#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/menu/saving/SaveGameController.h"

/// Offers the copy of the progress that the web service has, beside what the player has now.
class RestoreProgressPopUp : public Component {
public:
    static void Describe(ClassOf<RestoreProgressPopUp>& it) {
        it.Field("modalWindow", &RestoreProgressPopUp::modalWindow);
        it.Method("RestoreGame", &RestoreProgressPopUp::RestoreGame);
    }

    Ref<Dialog> modalWindow;

    void ShowPanel() {
        const auto points = [](int experience) { return LocalizationManager::GetNumber(experience); };
        modalWindow->SetText(Replaced(Replaced(LocalizationManager::GetText("RestoreQuestion"), "{0}",
                                               points(SaveGameController::instance->offered.expPoints)),
                                      "{1}", points(AppSettings::instance->totalExpPoints)));
        modalWindow->Open();
    }
    /// For the window's button, which content can't bind to a controller from an earlier scene.
    void RestoreGame() {
        modalWindow->Close();
        SaveGameController::instance->RestoreGame();
    }

private:
    void OnFirstFrame() override {
        if (SaveGameController::instance)
            SaveGameController::instance->restoringProgress.Add(*this, &RestoreProgressPopUp::ShowPanel);
    }
};
