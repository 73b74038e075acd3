#include "game/tutorials/arrival/LoadTutorialAdditive.h"

#include "game/effects/culling/OcclusionManager.h"
#include "game/menu/MainMenuController.h"

void LoadTutorialAdditive::Describe(ClassOf<LoadTutorialAdditive>& it) {
    it.Field("trainingVolume", &LoadTutorialAdditive::trainingVolume);
}

void LoadTutorialAdditive::OnFrame() {
    if (isLeaving || !MainMenuController::instance || !trainingVolume->IsPlayerInVolume())
        return;
    isLeaving = true;
    MainMenuController::instance->Visit("Tutorial");
}
