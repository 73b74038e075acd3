#pragma once

#include "engine/objects/SceneObject.h"

/// The switches of the camera that shows a player from outside.
class CameraFlyByController : public Component {
public:
    static void Describe(ClassOf<CameraFlyByController>&) {}

    bool FlyByActive = false;
    /// Otherwise it drifts.
    bool followCharacter = true;
    float speed = 0;

    void ToggleFlyBy() { FlyByActive = !FlyByActive; }
    /// Of its drift: slow, fast, not at all.
    void ToggleSpeed() {
        constexpr float Slow = 0.05f, Fast = 0.15f;
        if (!followCharacter)
            speed = speed == 0 ? Slow : speed == Slow ? Fast : 0;
    }
};
