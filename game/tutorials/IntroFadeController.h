#pragma once

#include "engine/objects/Component.h"
#include "engine/panels/Dialog.h"

/// The opening of the intro scene.
class IntroFadeController : public Component {
public:
    static void Describe(ClassOf<IntroFadeController>& it) {
        it.Field("restorePanel", &IntroFadeController::restorePanel);
    }

    /// Tells that saved progress is being restored.
    Ref<Dialog> restorePanel;
};
