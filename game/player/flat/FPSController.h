#pragma once

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/Camera.h"

class ZelvorPlayerController;

/// Lets a player at a flat screen walk and look with the rig above it, by keys and mouse or a game pad,
/// through its own eyes or from above.
class FPSController : public Component {
public:
    static void Describe(ClassOf<FPSController>& it);

    /// None while a headset is played with.
    static inline PerGame<Ref<FPSController>> active;

    /// Through the eyes, or from above.
    enum class cameraMode { FPS, RTS };

    // ---- Set by the template; metres, seconds and degrees
    float walkingSpeed = 7.5f;
    float runningSpeed = 11.5f;
    float jumpSpeed = 8;
    float gravity = 20;
    float lookSpeed = 2;
    float lookXLimit = 85;
    float eyeHeight = 1.7f;
    Ref<Camera> playerCamera, rtsCamera;
    /// Holds the next two.
    Ref<SceneObject> RtsFpsHud;
    /// Each is active only in its view.
    Ref<SceneObject> RtsHud, FpsHud;

    cameraMode currentCameraMode = cameraMode::FPS;
    /// The mouse is free to point at panels, and turns the head only while its right button is held.
    bool hasUIinFront = true;
    /// A panel of the level stands ahead, which what the hands hold must not cover.
    bool hasPanelAhead = false;
    /// The mouse works on what lies ahead, and what the hands hold has no part in it.
    bool handsRest = false;
    /// The mouse has chosen something from above. Escape lets go of that, and leaves that view only after it.
    bool hasChosen = false;
    /// The head stands still, the displays are hidden and the jet pack rests, for pictures.
    bool freezeMouse = false;

    void SetUIinFront(bool has) { hasUIinFront = has; }
    /// Levels the view.
    void LookAhead() { rotationX = 0; }
    /// From one view to the other. The one from above brings the multitool into the hand.
    void SwapCameras();
    void ShowFromAbove(bool show);
    bool IsFromAbove() const { return currentCameraMode == cameraMode::RTS; }
    /// It points at panels or at the field, instead of aiming.
    bool IsMouseFree() const;
    /// Through the middle of the view, as a game pad always does in a battle: its stick turns the view also
    /// while the hand menu is open.
    bool PointsAhead() const;
    /// Those of the match; they give way to a menu.
    bool ShowsNumbers() const;
    /// From the camera in use through the crosshair, or through the mouse while that is free.
    Camera::Ray AimRay() const;

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    /// A headset may be lying beside the screen.
    void LetTrack(bool may) const;
    void FeelForPanels();
    void Look();
    /// Whichever of mouse and game pad was moved last points.
    void NotePad(Vector2 stick);
    /// A menu, or the page to pause and leave, is open. The mouse may leave the window then, but not in a
    /// battle, where a click beside it would cost the player dearly.
    bool IsTakingBreak() const;
    void Freeze(bool freeze);
    void ShowOwnBody(bool head, bool isFlat) const;
    Vector3 WantedVelocity() const;
    void Walk();
    /// Has the eyes follow a step at their own pace.
    void FeelSteps(float rise);
    void PlaceEyes();
    /// Turns who has just fallen to whoever has killed them, or at least to the horizon.
    void FaceKiller();

    Ref<ZelvorPlayerController> rig;
    float rotationX = 0;
    float upwardSpeed = 0;
    /// How fast the ground lifts the feet, and how far the eyes still are from where a step has put them.
    float climbingSpeed = 0, stepLeft = 0;
    float secondsFallen = 0;
    /// The mouse has met a panel that hangs on the rig, and has not left it yet.
    bool isOnOwnPanel = false;
    bool padPoints = false;
    /// A button of a game pad that presses in the hand menu makes nobody jump before it is let go of.
    bool padPresses = false;
};
