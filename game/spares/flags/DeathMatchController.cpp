/*
 * Puts the local player's rig on a named point of the scene, and opens scenes for the room. A key
 * press leads to CalibrateScene, which on the master calls CalibrateSceneBase on all peers and on
 * a guest runs it only locally.
 */
#include "game/spares/flags/DeathMatchController.h"

#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/player/ZelvorPlayerController.h"

void DeathMatchController::Describe(ClassOf<DeathMatchController>& it) {
    it.Method("CalibrateScene", &DeathMatchController::CalibrateScene);
    it.Method("OpenScene", &DeathMatchController::OpenScene);
    it.Remote("CalibrateSceneBase", &DeathMatchController::CalibrateSceneBase, From::Master);
}

void DeathMatchController::OnFrame() {
    if (input->Get(Key::Enter).wentDown ||
        (input->Get(Key::RightLower).wentDown && input->Get(Key::RightUpper).wentDown))
        CalibrateScene();
}

void DeathMatchController::CalibrateScene() {
    if (network->Room().IsMaster())
        Call(To::All, &DeathMatchController::CalibrateSceneBase);
    else
        CalibrateSceneBase();
}

// Each peer asks for its own role here, so one call from the master sends the peers to different
// points. Without the point or the rig nothing moves.
void DeathMatchController::CalibrateSceneBase() {
    const Ref<SceneObject> point = FindByName(network->Room().IsMaster() ? "Player1Sync" : "Player2Sync");
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!point || !rig)
        return;
    rig->transform.SetRotation(Quaternion::Euler(0, -90, 0) * point->transform.Rotation());
    // Only the point's ground position is used; the rig keeps its own height.
    rig->MovePlayerToPosition(point->transform.Position().Flat() + Vector3::Up * rig->transform.Position().y);
}

void DeathMatchController::OpenScene(const std::string& sceneName) {
    if (network->LoadScene(sceneName) && LoadingCompositorManager::instance)
        LoadingCompositorManager::instance->ShowLoadingScreen();
}
