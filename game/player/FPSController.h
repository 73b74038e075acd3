#pragma once

#include "engine/objects/SceneObject.h"

class ZelvorPlayerController;

/// Lets a player at a flat screen walk and look with the rig above it, by keys and mouse or a game pad.
class FPSController : public Component {
public:
    static void Describe(ClassOf<FPSController>& it);

    // Set by the template; metres, seconds and degrees.
    float walkingSpeed = 7.5f;
    float runningSpeed = 11.5f;
    float jumpSpeed = 8;
    float gravity = 20;
    float lookSpeed = 2;
    float lookXLimit = 45;
    float eyeHeight = 1.7f;
    /// Where the right hand is held, seen from the eyes; the left one mirrors it.
    Vector3 handPlace{0.24f, -0.42f, 0.32f};
    Ref<SceneObject> crosshair;

    /// The mouse is free to point at panels, and turns the head only while its right button is held.
    bool hasUIinFront = true;
    void SetUIinFront(bool has) { hasUIinFront = has; }

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    /// A headset may be lying beside the screen.
    void LetTrack(bool may) const;
    void Look();
    void Walk();
    void PlaceHeadAndHands() const;

    Ref<ZelvorPlayerController> rig;
    float rotationX = 0;
    float upwardSpeed = 0;
};
