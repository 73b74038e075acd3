/*
 * Checks in each frame whether the player is inside the volume, and asks for the main menu just
 * once.
 */
#include "game/tutorials/hall/HallExit.h"

#include "game/effects/culling/OcclusionManager.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/player/ZelvorPlayerController.h"

void HallExit::OnFrame() {
    if (isLeaving || !ZelvorPlayerController::instance || !object.Get<OcclusionManager>()->IsPlayerInVolume())
        return;
    isLeaving = true;
    CoreSceneLoader::instance->LoadMainMenu();
}
