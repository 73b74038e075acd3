#pragma once

#include "engine/objects/SceneObject.h"

/// Shows a player in a headset itself from outside, for filming: from behind, or drifting freely. Its object
/// is the floor of that second pair of eyes. While it follows, both grips take hold of it: spread hands push
/// it back, raised ones lift it. It needs the setting `flyCamEnabled`.
class CameraFlyByController : public Component {
public:
    static void Describe(ClassOf<CameraFlyByController>& it);

    // Set by the template; all are shown only while it is on.
    Ref<SceneObject> FlybyCamera;
    Ref<SceneObject> leftHandReplica, rightHandReplica;

    bool FlyByActive = false;
    /// Otherwise it drifts.
    bool followCharacter = true;
    /// It drifts where the right hand points, not where the player looks.
    bool FixedPath = false;
    /// Of its drift, in metres for each of ninety frames a second.
    float speed = 0;
    /// Behind and above the player's head, in metres.
    float back = 8, height = 3;

    void ActivateFlyBy(bool active);
    void ToggleFlyBy() { ActivateFlyBy(!FlyByActive); }
    /// Slow, fast, not at all; each such round changes what steers it.
    void ToggleSpeed();
    void ToggleFixedPath() { FixedPath = !FixedPath; }
    void ToggleFollowCharacter() { followCharacter = !followCharacter; }

private:
    void OnLateFrame() override;

    /// With the hand menu open it comes close enough to read that.
    Vector3 CalculateFollowVector(bool contextualOpen) const;
    void PositionCameraBehindCharacter(bool contextualOpen);
    void FollowGrips();
};
