#pragma once

#include "engine/objects/SceneObject.h"

class Collider;
class FPSController;
class VRGunHandler;
class VRSecondHeld;
class ZelvorPlayerController;

/// Holds the hands of a player at a flat screen: what the right one has is in the corner of the view and
/// points at what the crosshair covers, and the left one steadies it. Empty hands hang out of sight. Before a
/// wall all of that is seen as anywhere else. It belongs beside the `FPSController`.
class FlatHands : public Component {
public:
    static void Describe(ClassOf<FlatHands>& it);

    // Set by the template: places of the right hand, seen from the eyes. The left one mirrors them.
    Vector3 readyPlace{0.2f, -0.2f, 0.5f};
    /// For long guns.
    Vector3 shoulderedPlace{0.17f, -0.19f, 0.42f};
    Vector3 loweredPlace{0.26f, -0.62f, 0.08f};
    /// With the middle button held.
    Vector3 sightedPlace{0.08f, -0.17f, 0.38f};
    /// How far it makes way for a panel that stands ahead.
    Vector3 asideShift{0.26f, -0.13f, 0};
    /// How long it takes to bring something up.
    float drawSeconds = 0.2f;

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    void FollowGait();
    void FollowTarget();
    /// It is solid, and not the player's own.
    bool IsInTheWay(const Collider& collider) const;
    /// Has the camera draw body, hands and weapon before a wall that they may stick in.
    void ShowBeforeWalls() const;
    void PlaceRightHand();
    void PlaceLeftHand();
    void Steady(const VRGunHandler& gun, VRSecondHeld& grip) const;

    Ref<ZelvorPlayerController> rig;
    Ref<FPSController> controller;
    /// What the right hand had in the last frame.
    Ref<SceneObject> drawn;
    // From 0 to 1.
    float raised = 0, sighted = 0, aside = 0, leftRaised = 0, stride = 0;
    /// In steps.
    float walked = 0;
    /// How far the hands lag behind a turn of the head.
    Vector3 lag;
    Vector3 lastPlace, lastGaze;
    /// One over the metres to what is aimed at; it changes softly at the edges of things.
    float nearness = 0;
};
