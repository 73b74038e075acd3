/*
 * Once a frame it checks whether the player stands behind the door and, if so, has the main menu
 * take them to the training hall; the button takes the same exit, but first writes the range into
 * the load parameters.
 */
#include "game/tutorials/arrival/LoadTutorialAdditive.h"

#include "game/effects/culling/OcclusionManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/menu/MainMenuController.h"
#include "game/tutorials/hall/GameControllerTutorial.h"

void LoadTutorialAdditive::Describe(ClassOf<LoadTutorialAdditive>& it) {
    it.Field("trainingVolume", &LoadTutorialAdditive::trainingVolume);
    it.Field("rangeButton", &LoadTutorialAdditive::rangeButton);
    it.Method("OpenRange", &LoadTutorialAdditive::OpenRange);
}

void LoadTutorialAdditive::OnFirstFrame() {
    if (rangeButton)
        rangeButton->SetActive(GameControllerTutorial::IsRangeOpen());
}

void LoadTutorialAdditive::OnFrame() {
    if (MainMenuController::instance && trainingVolume->IsPlayerInVolume())
        Leave();
}

void LoadTutorialAdditive::Leave() {
    // The flag keeps a player who lingers in the volume from asking for the same journey each
    // frame.
    if (!std::exchange(isLeaving, true))
        MainMenuController::instance->Visit("Tutorial");
}

void LoadTutorialAdditive::OpenRange() {
    *CoreSceneLoader::LoadSceneParams = GameControllerTutorial::RangePlace;
    Leave();
}
