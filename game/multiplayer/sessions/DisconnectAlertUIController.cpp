/*
 * Attaches the alert to the player's rig in its first frame, clears away whatever would cover it,
 * and settles on one text for why the session ended. From then on each late frame places it anew
 * before the eyes, so it goes along as the player moves and turns. The reason is worked out once
 * and does not change if the connection does. The button leaves through the launcher, which leads
 * to the main menu.
 */
#include "game/multiplayer/sessions/DisconnectAlertUIController.h"

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/draft/MapCopies.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/online/service/Reachability.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

constexpr float MetresAhead = 1.2f;

}  // namespace

void DisconnectAlertUIController::Describe(ClassOf<DisconnectAlertUIController>& it) {
    it.Field("alertTxt", &DisconnectAlertUIController::alertTxt);
    it.Method("MainMenu", &DisconnectAlertUIController::MainMenu);
}

void DisconnectAlertUIController::MainMenu() {
    CorePhotonLauncher::LeaveSession();
}

void DisconnectAlertUIController::OnFirstFrame() {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // From above one would not see it, and below the hand menu neither.
    rig.SetEditorClimber(false);
    if (rig.contextualUIController)
        rig.contextualUIController->object.SetActive(false);
    object.SetParent(rig.object);
    // Over a fallen player's eyes it has the standings, which would hide this.
    if (rig.HUD) {
        rig.HUD->ResetHUD();
        rig.HUD->object.SetActive(false);
    }
    if (const Ref<FPSController> flat = FindFirst<FPSController>())
        flat->SetUIinFront(true);

    // The first reason that fits wins, so the order counts: without internet the server is out of
    // reach as well, and asking for the server first would put the blame on it. If none fits, the
    // general text stays.
    std::string key = "SessionLost";
    // The editor's session ends with its host.
    if (!PlaceRules::Here().outlastsMaster && GameControllerBase::instance->masterLeft)
        key = "MasterLeft";
    else if (!(*isInternetReachable)())
        key = "InternetLost";
    else if (!network->Client().IsConnected())
        key = "ServerLost";
    // Who has built along keeps the map, whoever has gone.
    const std::string news = MapCopies::TakeNews();
    alertTxt->SetText(LocalizationManager::GetText(key) + (news.empty() ? "" : " " + news));
}

void DisconnectAlertUIController::OnLateFrame() {
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const float heading = eyes.Rotation().ToEuler().y;
    // Only the heading is taken from the eyes, so looking up or down neither lifts nor tilts the
    // panel. With a heading of 90 the offset (0, 0, 1.2) becomes (1.2, 0, 0), and the panel is
    // turned to 270, back towards the player.
    transform.SetPlace(eyes.Position() + Quaternion::Euler(0, heading, 0) * Vector3{0, 0, MetresAhead},
                       Quaternion::Euler(0, heading + 180, 0));
}
