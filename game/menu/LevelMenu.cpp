/*
 * Moves a panel between the pose the scene gave it and a place before the player's eyes. OnCreated
 * keeps the home pose, and OnFrame turns the menu key and the player's distance into calls of
 * SetCalled, which does the showing and moving. The two ways out hand over to the scene loader and
 * the session launcher.
 */
#include "game/menu/LevelMenu.h"

#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/panels/Canvas.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

/// In metres: where walls of panels stand, and how far the player may walk from it before it goes home.
constexpr float Ahead = 2.5f, Farthest = 6;

const Transform& Head() {
    return ZelvorPlayerController::instance->centerEyeAnchor->transform;
}

}  // namespace

void LevelMenu::Describe(ClassOf<LevelMenu>& it) {
    it.Field("whileCalled", &LevelMenu::whileCalled);
    it.Method("SetCalled", &LevelMenu::SetCalled);
    it.Method("BackToLobby", &LevelMenu::BackToLobby);
    it.Method("Leave", &LevelMenu::Leave);
}

void LevelMenu::OnCreated() {
    homePosition = transform.Position();
    homeRotation = transform.Rotation();
}

void LevelMenu::OnFrame() {
    if (input->Get("Menu").wentDown)
        SetCalled(!isCalled);
    else if (isCalled && Distance(transform.Position(), Head().Position()) > Farthest)
        SetCalled(false);
}

void LevelMenu::SetCalled(bool called) {
    isCalled = called;
    whileCalled->SetActive(called);
    object.Get<Canvas>()->overWorld = called ? 1 : 0;
    object.Get<Canvas>()->Touch();
    if (const Ref<FPSController> flatControls = FindFirst<FPSController>())
        flatControls->SetUIinFront(called);

    // The gaze is read once per call, so the panel then stays put: called at 2.5 metres, it goes
    // home when the player is more than 6 away. Looking down while calling also places it lower.
    transform.SetPosition(called ? Head().Position() + Head().Forward() * Ahead : homePosition);
    transform.SetRotation(called ? Quaternion::Look(Head().Forward()) : homeRotation);
}

void LevelMenu::BackToLobby() {
    CoreSceneLoader::instance->ResetLevel();
    CoreSceneLoader::instance->LoadSceneLoader(LobbyLevel);
}

void LevelMenu::Leave() {
    CorePhotonLauncher::LeaveSession();
}
