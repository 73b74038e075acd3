#pragma once

#include "engine/panels/Dialog.h"
#include "game/menu/saving/SaveGameController.h"

/// Says that the progress is back, once the menu shows it.
class RestartGamePopUp : public Component {
public:
    static void Describe(ClassOf<RestartGamePopUp>& it) {
        it.Field("modalWindow", &RestartGamePopUp::modalWindow);
    }

    Ref<Dialog> modalWindow;

    void ShowPanel() { modalWindow->Open(); }

private:
    void OnFirstFrame() override {
        if (SaveGameController::instance)
            SaveGameController::instance->resetGame.Add(*this, &RestartGamePopUp::ShowPanel);
    }
};
