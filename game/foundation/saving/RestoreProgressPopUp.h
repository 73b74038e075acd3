#pragma once

#include "engine/panels/Dialog.h"
#include "game/foundation/saving/SaveGameController.h"

/// Offers a player who has no progress the copy that the web service has.
class RestoreProgressPopUp : public Component {
public:
    static void Describe(ClassOf<RestoreProgressPopUp>& it) {
        it.Field("modalWindow", &RestoreProgressPopUp::modalWindow);
        it.Method("RestoreGame", &RestoreProgressPopUp::RestoreGame);
    }

    Ref<Dialog> modalWindow;

    void ShowPanel() { modalWindow->Open(); }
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
