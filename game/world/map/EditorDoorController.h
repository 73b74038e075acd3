#pragma once

#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

class Bar;
class Plate;
class Text;

/// A door that a map's maker has placed. Its button opens and closes it for all, or it opens for whoever
/// comes near; at once, or after a countdown. Newcomers find it as it is. It plays the `SoundSource` of its
/// object and sets "Open" and "Close" of its `Animator`, where it has them.
class EditorDoorController : public Component {
public:
    static void Describe(ClassOf<EditorDoorController>& it);

    // ---- Set by the template

    /// They appear a little after the door, so that nobody who arrives in them presses them.
    std::vector<Ref<SceneObject>> pushers;
    /// Shown during a countdown, and to who presses before the match runs.
    Ref<SceneObject> visualIndicators, visualWarning;
    std::vector<Ref<Bar>> visualIndicatorFills;
    std::vector<Ref<Plate>> titleBackground, titleBackground2;
    std::vector<Ref<Text>> titleText;
    Colour unlockBackgroundColor, unlockBackground2Color, unlockTextColor;
    Colour lockBackgroundColor, lockBackground2Color, lockTextColor;
    bool openByDistance = false;
    float detectionDistance = 7.5f;
    /// Seconds that it waits before it opens; with 0 or less it moves at once.
    float countDown = 0;

    bool isOpen = false;
    /// Neither its countdown nor anybody's nearness moves it.
    bool doorLocked = false;
    /// The first only on the peer whose player has come near.
    Event<> doorOpened, doorClosed;

    void SetDoorTime(float time) { countDown = time; }
    /// Its button.
    void ToggleDoor();
    // For all; without a `NetworkView`, on this peer.
    void OpenDoor();
    void CloseDoor();
    void ActivateDoorAfterDelay();
    // On this peer.
    void LockDoor() { SetLocked(true); }
    void UnlockDoor() { SetLocked(false); }

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void OpenEditorDoorNetworked() { Move(true); }
    void CloseEditorDoorNetworked() { Move(false); }
    void ActivateDoorAfterDelayNetworked();
    void Move(bool opens);
    void CountDown();
    void ShowCountDown(bool runs);
    void WatchPlayer();
    bool CanCloseDoorByDistanceNetworked() const;
    void SetLocked(bool locked);
    void ActivateButton() { canDoAction = true; }
    void DeactivateVisualWarning();
    void InitializePushers();

    bool canDoAction = true, activateCountDown = false;
    float countDownCounter = 0;
    /// It has asked to close since its player last came near.
    bool closeDistance = true;
};
