#pragma once

#include "engine/objects/SceneObject.h"

class TrackedBody;

/// Fits a body to the player, where `AvatarCalibration` fits the player to a body. Nothing tracks feet. Kept
/// for bodies that players try on.
class CoreCalibrationController : public Component {
public:
    static void Describe(ClassOf<CoreCalibrationController>& it);

    Ref<TrackedBody> ik;
    /// Any but the head may be none.
    Ref<SceneObject> headTracker, bodyTracker, leftHandTracker, rightHandTracker;

    /// The body follows the trackers from now on, and takes the player's size.
    void Calibrate();
    /// Only measures again.
    void CalibrateScale();
    /// For a scene that calls it each frame: the key C calibrates, D follows the trackers again at the size
    /// that was measured, and S measures again.
    void My_LateUpdate();

private:
    void FollowTrackers() const;

    bool isCalibrated = false;
};
