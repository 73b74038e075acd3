#pragma once

#include "engine/objects/SceneObject.h"

class Camera;

/// Lets the camera on its object take over from the player's: it glides from the eyes to the place that it
/// was given, and back again.
class SmoothCameraChange : public Component {
public:
    static void Describe(ClassOf<SmoothCameraChange>& it);

    Ref<Camera> playerCamera;
    /// It is the view, or on its way to be.
    bool isEnabled = false;

    /// There, or back; also in the middle of a glide.
    void SmoothChange();
    /// Back at once.
    void EnablePlayerCamera();

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void Show(bool own) const;

    /// Below its parent.
    Vector3 myPosition;
    Quaternion myRotation;
    /// From 0 at the eyes to 1 at its own place.
    float share = 0;
};
