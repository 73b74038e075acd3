#pragma once

#include "engine/objects/SceneObject.h"

class Bar;
class GameControllerBase;
class Text;

/// The small screen on the wrist: health, minerals, the mode's timer and news, and the alerts of the match in
/// turn. It is dark while the player doesn't look at it.
class InterComManager : public Component {
public:
    static void Describe(ClassOf<InterComManager>& it);

    // ---- Set by the template

    Ref<Bar> healthBar;
    Ref<Text> timer, message, minerals, alertText;
    /// Takes the player's colour.
    Ref<SceneObject> button;
    /// Read along its forward axis.
    Ref<SceneObject> screen;
    Vector3 leftHandScreenPosition, rightHandScreenPosition;
    /// Comes and goes with the screen.
    Ref<SceneObject> radarGO;

    /// For the wrist that it is on, which is not that of the main hand.
    void SetPosition();
    /// Red, green and blue.
    void SetPlayerColor(Vector3 color);
    /// Shows the next alert at once.
    void UpdateDominationCapturedBases();

private:
    void OnFrame() override;

    bool IsLookedAt() const;
    void ShowAlerts(GameControllerBase& hub);

    /// Until the next alert.
    float alertSeconds = 0;
    bool followsBases = false;
};
