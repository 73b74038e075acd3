#include "game/command_ui/hud/InterComManager.h"

#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Shape.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"
#include "game/player/ZelvorPlayerController.h"

void InterComManager::Describe(ClassOf<InterComManager>& it) {
    it.Field("healthBar", &InterComManager::healthBar);
    it.Field("timer", &InterComManager::timer);
    it.Field("message", &InterComManager::message);
    it.Field("minerals", &InterComManager::minerals);
    it.Field("alertText", &InterComManager::alertText);
    it.Field("button", &InterComManager::button);
    it.Field("screen", &InterComManager::screen);
    it.Field("leftHandScreenPosition", &InterComManager::leftHandScreenPosition);
    it.Field("rightHandScreenPosition", &InterComManager::rightHandScreenPosition);
    it.Field("radarGO", &InterComManager::radarGO);
}

void InterComManager::SetPosition() {
    const bool isOnLeftWrist = AppSettings::instance->mainHand == AppSettings::MainHand::Right;
    screen->transform.SetLocalPosition(isOnLeftWrist ? leftHandScreenPosition : rightHandScreenPosition);
    // Halfway between the thumb and the back of the hand, which the eyes meet without twisting the arm.
    transform.SetLocalRotation(Quaternion::Euler(0, 0, isOnLeftWrist ? 45 : -45));
    // It is read like a watch, and the other arm comes from the other side.
    screen->transform.SetLocalRotation(Quaternion::Euler(90, isOnLeftWrist ? -90 : 90, 0));

    constexpr Vector3 AboveTheScreen{0, 0.072f, 0};
    const Quaternion rotation = screen->transform.LocalRotation();
    radarGO->transform.SetLocalPosition(screen->transform.LocalPosition() + rotation * AboveTheScreen);
    radarGO->transform.SetLocalRotation(rotation);
}

void InterComManager::SetPlayerColor(Vector3 color) {
    button->Get<Shape>()->colour = {color.x, color.y, color.z};
}

void InterComManager::UpdateDominationCapturedBases() {
    alertSeconds = 0;
}

bool InterComManager::IsLookedAt() const {
    constexpr float FarthestAside = 40, MostTurnedAway = 35;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Transform& eyes = rig.centerEyeAnchor->transform;
    return !rig.climbingEnabled &&
           Angle(eyes.Forward(), screen->transform.Position() - eyes.Position()) <= FarthestAside &&
           Angle(eyes.Forward(), screen->transform.Forward()) <= MostTurnedAway;
}

void InterComManager::OnFrame() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    const bool showingScreen = hub && (!AppSettings::instance->autoHideIntercom || IsLookedAt());
    screen->SetActive(showingScreen);
    radarGO->SetActive(showingScreen);
    if (!showingScreen)
        return;

    if (const Ref<ZelvorCharacter> character = ZelvorCharacter::Local())
        ShowHealthOn(*healthBar, *character);
    minerals->SetText(MineralsText(*hub));
    timer->SetText(IntercomTimer(*hub));
    message->SetText(IntercomMessage(*hub));
    ShowAlerts(*hub);
}

void InterComManager::ShowAlerts(GameControllerBase& hub) {
    constexpr float SecondsAnAlert = 5;
    if (const Ref<BasesMode> mode = MatchMode::Played<BasesMode>();
        mode && !std::exchange(followsBases, true))
        mode->basesUpdated.Add(*this, &InterComManager::UpdateDominationCapturedBases);
    const bool hasAlerts = !hub.activeAlerts.empty() || AppSettings::instance->gameType == GameType::Conquer;
    message->object.SetActive(!hasAlerts);
    alertText->object.SetActive(hasAlerts);
    alertSeconds = hasAlerts ? alertSeconds - FrameTime() : 0;
    if (!hasAlerts || alertSeconds > 0)
        return;
    alertSeconds = SecondsAnAlert;
    alertText->SetPlainText(hub.GetCurrentAlertText());
    alertText->SetIcon(hub.GetCurrentAlertIcon());
}
