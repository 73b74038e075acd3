/*
 * Decides late in each frame whether the wrist screen shows, then turns it and the radar to the
 * eyes and writes health, minerals, lives, timer and news on it. The test for being looked at and
 * the placing both rest on BackOfHand, whose sign mirrors the geometry from one arm to the other.
 * News and alerts take turns: ShowAlerts hides one of the two and runs the clock that leads from
 * alert to alert.
 */
#include "game/command_ui/hud/InterComManager.h"

#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Shape.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarModel.h"

namespace {

/// In degrees, from the back of the hand to the thumb.
constexpr float Halfway = 45;

}  // namespace

void InterComManager::Describe(ClassOf<InterComManager>& it) {
    it.RunsAfter<AvatarModel>();
    it.Field("healthBar", &InterComManager::healthBar);
    it.Field("timer", &InterComManager::timer);
    it.Field("message", &InterComManager::message);
    it.Field("minerals", &InterComManager::minerals);
    it.Field("lives", &InterComManager::lives);
    it.Field("alertText", &InterComManager::alertText);
    it.Field("button", &InterComManager::button);
    it.Field("screen", &InterComManager::screen);
    it.Field("leftHandScreenPosition", &InterComManager::leftHandScreenPosition);
    it.Field("rightHandScreenPosition", &InterComManager::rightHandScreenPosition);
    it.Field("radarGO", &InterComManager::radarGO);
}

void InterComManager::SetPosition() {
    // Halfway between the thumb and the back of the hand, which the eyes meet without twisting the arm.
    transform.SetLocalRotation(Quaternion::Euler(0, 0, -Halfway * BackOfHand()));
}

float InterComManager::BackOfHand() const {
    // The screen is on the arm opposite the main hand, so a right main hand means the left arm and
    // -1.
    return AppSettings::instance->mainHand == AppSettings::MainHand::Right ? -1.0f : 1.0f;
}

void InterComManager::SetPlayerColor(Vector3 color) {
    button->Get<Shape>()->colour = {color.x, color.y, color.z};
}

void InterComManager::UpdateDominationCapturedBases() {
    // ShowAlerts takes the frame's time off this zero, finds nothing left and fetches a text on
    // its next run.
    alertSeconds = 0;
}

bool InterComManager::IsLookedAt() const {
    // Once it is lit, it bears some more before it is dark again.
    const float patience = screen->IsActiveSelf() ? 8.0f : 0.0f;
    // Dark, the limits are 44, 35 and 80 degrees; lit, they are 52, 27 and 88. A hand 30 degrees
    // off the line of sight thus keeps a lit screen on but does not light a dark one, which
    // prevents flicker at the edge.
    const float farthestAside = 44 + patience, leastAcross = 35 - patience, mostRound = 80 + patience;
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const VRInteractor& hand = *rig.SecondaryHand();
    // A hand that steadies a gun lies across too.
    if (rig.climbingEnabled || (hand.heldItem && hand.heldItem->IsSecondGrip()))
        return false;
    const Transform& eyes = rig.centerEyeAnchor->transform;
    return Angle(eyes.Forward(), transform.Position() - eyes.Position()) <= farthestAside &&
           Angle(eyes.Forward(), hand.transform.Forward()) >= leastAcross &&
           std::abs(TurnToEyes() - Halfway) <= mostRound;
}

float InterComManager::TurnToEyes() const {
    // The arm lies along the wrist's forward axis, with the thumb on top.
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    // Undoes the rotation of the parent, not of this object, so the roll from SetPosition does not
    // enter the angle.
    const Vector3 way =
        object.Parent()->transform.Rotation().Inverse() * (eyes.Position() - transform.Position());
    // On the left arm, x = -1 and y = 1 become atan2(1, 1), which is 45 degrees, the same as x = 1
    // and y = 1 on the right arm.
    return std::atan2(way.y, way.x * BackOfHand()) * ToDegrees;
}

void InterComManager::FaceEyes() const {
    constexpr Vector3 AboveTheScreen{0, 0.082f, 0};
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const float size = transform.WorldScale().x;
    const Quaternion facing = Quaternion::Look(transform.Position() - eyes.Position(), eyes.Up());
    const Vector3& fromWrist = BackOfHand() < 0 ? leftHandScreenPosition : rightHandScreenPosition;
    // The offset runs along the axes of the view and grows with the world scale. The screen goes
    // first, as the radar is placed from its new position.
    screen->transform.SetPlace(transform.Position() + facing * (fromWrist * size), facing);
    radarGO->transform.SetPlace(screen->transform.Position() + facing * (AboveTheScreen * size), facing);
}

void InterComManager::OnLateFrame() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    // IsLookedAt reads whether the screen is active, so it has to run before SetActive, while that
    // still tells of the last frame.
    const bool showingScreen =
        hub && PlaceRules::Here().hasIntercom && (!AppSettings::instance->autoHideIntercom || IsLookedAt());
    screen->SetActive(showingScreen);
    radarGO->SetActive(showingScreen);
    if (!showingScreen)
        return;

    // Adds up over separate glances: two of 0.6 seconds are enough for WasRead.
    secondsRead += FrameTime();
    FaceEyes();
    if (const Ref<ZelvorCharacter> character = ZelvorCharacter::Local())
        ShowHealthOn(*healthBar, *character);
    minerals->SetText(MineralsText(*hub));
    lives->SetText(LivesText(*hub));
    lives->object.SetActive(!lives->Get().empty());
    timer->SetText(IntercomTimer(*hub));
    message->SetText(IntercomMessage(*hub));
    ShowAlerts(*hub);
}

void InterComManager::ShowAlerts(GameControllerBase& hub) {
    constexpr float SecondsAnAlert = 5;
    // The flag is exchanged only once a BasesMode is there, so the handler is added when the mode
    // appears and not again in later frames.
    if (const Ref<BasesMode> mode = MatchMode::Played<BasesMode>();
        mode && !std::exchange(followsBases, true))
        mode->basesUpdated.Add(*this, &InterComManager::UpdateDominationCapturedBases);
    const bool hasAlerts = !hub.activeAlerts.empty() || ModeNow().isAgainstHive;
    message->object.SetActive(!hasAlerts);
    alertText->object.SetActive(hasAlerts);
    // Runs down only while the screen shows. Without alerts it is held at zero, so that the next
    // one to come is fetched at once.
    alertSeconds = hasAlerts ? alertSeconds - FrameTime() : 0;
    if (!hasAlerts)
        return;
    std::string text = alertSeconds > 0 ? hub.PresentAlertText() : "";
    if (text.empty()) {
        alertSeconds = SecondsAnAlert;
        text = hub.GetCurrentAlertText();
    }
    alertText->SetPlainText(text);
    alertText->SetIcon(hub.GetCurrentAlertIcon());
}
