#pragma once

#include "engine/PerGame.h"
#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

class Camera;
class DollyCamera;

/// A steady view of the match for onlookers. It takes the window, and leaves a headset as it is.
///
/// An operator's keys: 0 looks from behind, and gives the window back; K starts the dolly and steps it on; J
/// lets it step by itself.
class SpectatorCameraActor : public Component {
public:
    static void Describe(ClassOf<SpectatorCameraActor>& it);
    /// None outside of levels.
    static inline Instance<SpectatorCameraActor> instance;

    enum class SpectatorPosition { FirstPerson, ThirdPerson, FlyCam, DollyCam };

    // ---- Set by the template

    /// A child, for the window alone; the dolly moves it.
    Ref<Camera> cameraComponent;
    Ref<DollyCamera> cam;
    /// The figures of the match, for onlookers of a headset.
    Ref<SceneObject> hud;
    /// How fast it follows: through the eyes as a share a second, from behind in metres a second.
    float positionLerp = 100, thirdPosLerp = 150;
    float FOVfps = 60, FOVrd = 60;
    float back = 4, height = 1.3f;
    Vector3 cam3rdViewRotation{10, 0, 0};
    /// The dolly's path goes with the player.
    bool moveDollyPath = true;

    // ---- In the match

    bool spectatorActive = false;
    SpectatorPosition currentPosition = SpectatorPosition::FirstPerson;

    void ActivateCamera(bool active);
    void SetSpectatorPosition(SpectatorPosition position);
    void ActivateAndControlDollyCam();
    /// Out along the path, the player's own view, back along the path, the player's own view.
    void MoveDollyCamToNextPosition();
    void MoveDollyCamToPosition(int index);

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnLateFrame() override;

    void ReadKeys();
    /// It looks at the player's back; also while that player looks down as a giant.
    bool IsBehind() const;
    void ShowHead() const;
    void FollowEyes();
    void PositionCameraBehindCharacter();
    void FollowWithDolly();

    bool autoMoveCam = false;
    float timeToMoveCam = 0;
    int camStep = 0;
};
