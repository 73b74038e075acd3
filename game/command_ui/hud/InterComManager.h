#pragma once

#include "engine/objects/SceneObject.h"

class Bar;
class GameControllerBase;
class Text;

/// The small screen on the wrist: health, minerals, the mode's timer and news, and the alerts of the match in
/// turn. It is dark until the player looks at it, as at a watch.
class InterComManager : public Component {
public:
    static void Describe(ClassOf<InterComManager>& it);

    // ---- Set by the template

    Ref<Bar> healthBar;
    Ref<Text> timer, message, minerals, lives, alertText;
    /// Takes the player's colour.
    Ref<SceneObject> button;
    Ref<SceneObject> screen;
    /// From the wrist, as the eyes see it.
    Vector3 leftHandScreenPosition, rightHandScreenPosition;
    /// Comes and goes with the screen.
    Ref<SceneObject> radarGO;

    /// For the wrist that it is on, which is not that of the main hand. Its parent is that wrist.
    void SetPosition();
    /// Red, green and blue.
    void SetPlayerColor(Vector3 color);
    /// The player has found it, and has looked at it for a moment.
    bool WasRead() const { return secondsRead > 1; }
    /// Shows the next alert at once.
    void UpdateDominationCapturedBases();

private:
    void OnLateFrame() override;

    /// From the arm, along its right: -1 on the left one, 1 on the right.
    float BackOfHand() const;
    /// The arm lies before the player, across the view. Nobody turns a wrist all the way to the eyes, so it
    /// is enough that they see the back of the hand or the thumb: the screen then turns to them.
    bool IsLookedAt() const;
    /// In degrees round the arm: 0 is the back of the hand, 90 the thumb.
    float TurnToEyes() const;
    void FaceEyes() const;
    void ShowAlerts(GameControllerBase& hub);

    /// Until the next alert.
    float alertSeconds = 0;
    bool followsBases = false;
    float secondsRead = 0;
};
