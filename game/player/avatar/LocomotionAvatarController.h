#pragma once

#include "engine/objects/SceneObject.h"

/// Carries an avatar's torso below its head: it turns after the head, and leans into the way that it goes.
class LocomotionAvatarController : public Component {
public:
    static void Describe(ClassOf<LocomotionAvatarController>& it);

    // Set by the template.
    /// Its origin is the base of the neck.
    Ref<SceneObject> torso;
    /// What the head turns about, seen from the eyes.
    Vector3 neck{0, -0.11f, -0.08f};
    /// From there down to the torso.
    float neckLength = 0.06f;

    /// Played at a flat screen, where one turns with the whole body.
    bool isFps = false;
    /// It faces the way of its object, wherever its head looks.
    bool isBot = false;

    /// It stands below its head at once, at rest.
    void TeleportCompleted() { isSettled = false; }

private:
    void OnLateFrame() override;

    void Turn(Quaternion wanted);
    void Lean(Vector3 place);

    bool isSettled = false;
    Quaternion heading;
    Vector3 lastPlace;
    /// Smoothed, along the ground.
    Vector3 velocity;
};
