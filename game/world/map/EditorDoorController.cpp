/*
 * Runs a door that opens by its button or when a player comes near, at once or after a countdown.
 * Under a `NetworkView` the wish to open, close or count down goes to all peers as a remote call;
 * without one it is carried out here. `Move` changes the state, the animation and the sound, while
 * `isOpen` and `activateCountDown` keep a second request from starting the same thing twice. A
 * locked door skips its work for the frame, so a running countdown stands still until it is
 * unlocked.
 */
#include "game/world/map/EditorDoorController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/network/NetworkView.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Plate.h"
#include "engine/panels/Text.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/match/GameControllerBase.h"
#include "game/player/ZelvorPlayerController.h"

void EditorDoorController::Describe(ClassOf<EditorDoorController>& it) {
    using Self = EditorDoorController;
    it.Field("pushers", &Self::pushers);
    it.Field("visualIndicators", &Self::visualIndicators);
    it.Field("visualWarning", &Self::visualWarning);
    it.Field("visualIndicatorFills", &Self::visualIndicatorFills);
    it.Field("titleBackground", &Self::titleBackground);
    it.Field("titleBackground2", &Self::titleBackground2);
    it.Field("titleText", &Self::titleText);
    it.Field("unlockBackgroundColor", &Self::unlockBackgroundColor);
    it.Field("unlockBackground2Color", &Self::unlockBackground2Color);
    it.Field("unlockTextColor", &Self::unlockTextColor);
    it.Field("lockBackgroundColor", &Self::lockBackgroundColor);
    it.Field("lockBackground2Color", &Self::lockBackground2Color);
    it.Field("lockTextColor", &Self::lockTextColor);
    it.Field("openByDistance", &Self::openByDistance);
    it.Field("detectionDistance", &Self::detectionDistance);
    it.Field("countDown", &Self::countDown);
    it.Event("doorOpened", &Self::doorOpened);
    it.Event("doorClosed", &Self::doorClosed);
    it.Method("ToggleDoor", &Self::ToggleDoor);
    it.Method("OpenDoor", &Self::OpenDoor);
    it.Method("CloseDoor", &Self::CloseDoor);
    it.Method("LockDoor", &Self::LockDoor);
    it.Method("UnlockDoor", &Self::UnlockDoor);
    // Anyone may call these, because each peer watches its own player and not just the door's
    // owner. Opening and closing are kept for those who join later; the start of a countdown is
    // not, as the opening that ends it is.
    it.Remote("OpenEditorDoorNetworked", &Self::OpenEditorDoorNetworked, From::Anyone, Kept::Latest);
    it.Remote("CloseEditorDoorNetworked", &Self::CloseEditorDoorNetworked, From::Anyone, Kept::Latest);
    it.Remote("ActivateDoorAfterDelayNetworked", &Self::ActivateDoorAfterDelayNetworked, From::Anyone);
}

void EditorDoorController::OnFirstFrame() {
    // Hands on the flag as it stands, so the indicators are put right without ending a countdown
    // that has already begun.
    ShowCountDown(activateCountDown);
    if (PlaceRules::Here().thingsWork)
        Delay(4, &EditorDoorController::InitializePushers);
    if (GameControllerBase::instance)
        GameControllerBase::instance->GameStarted.Add(*this, &EditorDoorController::DeactivateVisualWarning);
}

void EditorDoorController::InitializePushers() {
    for (const Ref<SceneObject>& pusher : pushers)
        pusher->SetActive(true);
}

void EditorDoorController::OnFrame() {
    if (doorLocked)
        return;
    if (activateCountDown)
        CountDown();
    if (openByDistance && ZelvorPlayerController::instance)
        WatchPlayer();
}

// ---- By its button

void EditorDoorController::ToggleDoor() {
    if (!GameControllerBase::IsRunning()) {
        if (visualWarning)
            visualWarning->SetActive(true);
        // Pressing again begins the five seconds afresh, where an older delay would take the
        // warning away too early. The start of the game removes it sooner.
        CancelDelays(&EditorDoorController::DeactivateVisualWarning);
        return Delay(5, &EditorDoorController::DeactivateVisualWarning);
    }
    // `Move` clears `canDoAction` and has `ActivateButton` called half a second later. This holds
    // up the button only; `WatchPlayer` doesn't ask for it.
    if (!canDoAction || activateCountDown)
        return;
    if (isOpen)
        CloseDoor();
    else if (countDown > 0)
        ActivateDoorAfterDelay();
    else
        OpenDoor();
}

void EditorDoorController::DeactivateVisualWarning() {
    if (visualWarning)
        visualWarning->SetActive(false);
}

void EditorDoorController::OpenDoor() {
    if (!object.GetAbove<NetworkView>())
        return Move(true);
    Call(To::AllBuffered, &EditorDoorController::OpenEditorDoorNetworked);
}

void EditorDoorController::CloseDoor() {
    if (!object.GetAbove<NetworkView>())
        return Move(false);
    Call(To::AllBuffered, &EditorDoorController::CloseEditorDoorNetworked);
}

void EditorDoorController::Move(bool opens) {
    // A door already in that state does nothing, so the same wish from several peers plays the
    // sound and the animation once.
    if (std::exchange(isOpen, opens) == opens)
        return;
    ShowCountDown(false);
    canDoAction = false;
    Delay(0.5f, &EditorDoorController::ActivateButton);
    if (const Ref<Animator> animator = object.Get<Animator>()) {
        animator->Set("Open", opens);
        animator->Set("Close", !opens);
    }
    if (const Ref<SoundSource> sound = object.Get<SoundSource>())
        sound->Play();
    if (!opens)
        doorClosed.Raise();
}

// ---- After a countdown

void EditorDoorController::ActivateDoorAfterDelay() {
    if (!object.GetAbove<NetworkView>())
        return ActivateDoorAfterDelayNetworked();
    Call(To::All, &EditorDoorController::ActivateDoorAfterDelayNetworked);
}

void EditorDoorController::ActivateDoorAfterDelayNetworked() {
    // A second request during the countdown must not set it back to its full length.
    if (isOpen || activateCountDown)
        return;
    countDownCounter = countDown;
    ShowCountDown(true);
}

void EditorDoorController::CountDown() {
    countDownCounter -= FrameTime();
    if (countDownCounter > 0) {
        // With a `countDown` of 4 and 1 second left, the bars stand at 0.75. Countdowns are begun
        // only where `countDown` is above 0, so the division holds.
        for (const Ref<Bar>& bar : visualIndicatorFills)
            bar->SetValue(1 - countDownCounter / countDown);
    } else if (IsMine()) {
        // Also for those who have come since.
        OpenDoor();
    } else {
        // The other peers open their own door when their count ends, without waiting for the
        // owner. The owner's call then finds it open and changes nothing.
        Move(true);
    }
}

void EditorDoorController::ShowCountDown(bool runs) {
    activateCountDown = runs;
    if (visualIndicators)
        visualIndicators->SetActive(runs);
    for (const Ref<Bar>& bar : visualIndicatorFills)
        bar->SetValue(0);
}

// ---- For who comes near

void EditorDoorController::WatchPlayer() {
    const float distance = Distance(ZelvorPlayerController::instance->centerEyeAnchor->transform.Position(),
                                    transform.Position());
    // The extra metre keeps the door from flapping at the edge: with a `detectionDistance` of 3 it
    // opens below 3, closes beyond 4, and stays as it is in between. `closeDistance` lets each
    // departure try to close just once, until the player has been near again. It is set even if
    // somebody else still stands there, whose own peer then closes the door when that player
    // leaves.
    if (distance < detectionDistance) {
        closeDistance = false;
        if (isOpen || activateCountDown)
            return;
        if (countDown > 0)
            return ActivateDoorAfterDelay();
        OpenDoor();
        doorOpened.Raise();
    } else if (distance > detectionDistance + 1 && isOpen && !std::exchange(closeDistance, true) &&
               CanCloseDoorByDistanceNetworked()) {
        CloseDoor();
    }
}

// The local player is passed over, having just been found far enough away. Where there is no
// match, nobody else is looked for and the door may close.
bool EditorDoorController::CanCloseDoorByDistanceNetworked() const {
    return !GameControllerBase::instance ||
           std::ranges::none_of(
               GameControllerBase::instance->players, [&](const Ref<ZelvorCharacter>& player) {
                   return player && player != ZelvorCharacter::Local() &&
                          Distance(player->transform.Position(), transform.Position()) < detectionDistance;
               });
}

// Sets the flag that `OnFrame` obeys and recolours the title; it doesn't move the door itself.
void EditorDoorController::SetLocked(bool locked) {
    doorLocked = locked;
    for (const Ref<Plate>& plate : titleBackground)
        plate->SetColour(locked ? lockBackgroundColor : unlockBackgroundColor);
    for (const Ref<Plate>& plate : titleBackground2)
        plate->SetColour(locked ? lockBackground2Color : unlockBackground2Color);
    for (const Ref<Text>& text : titleText)
        text->SetColour(locked ? lockTextColor : unlockTextColor);
}
