#pragma once

#include <optional>

#include "engine/maths/HeavyTurn.h"
#include "engine/maths/Quaternion.h"
#include "engine/objects/Component.h"

/// Turns a gun toward a target as a turret does: one part about its upright axis, and on it another one up
/// and down, each at its own speed and within its limits. It works in the late step, so it has the last word
/// over animations.
class TurretAim : public Component {
public:
    static void Describe(ClassOf<TurretAim>& it);

    // Either objects, or bones of the `Skeleton` on this object or below.
    Ref<SceneObject> headingPart, elevationPart;
    std::string headingBone, elevationBone;
    // In the space of each part.
    Vector3 headingAxis = Vector3::Up;
    Vector3 elevationAxis = Vector3::Right;
    Vector3 barrel = Vector3::Forward;

    // In degrees from how the parts stand at first, to the right and up; speeds a second.
    float leftLimit = -180, rightLimit = 180;
    float lowLimit = -10, highLimit = 60;
    float headingSpeed = 90;
    float elevationSpeed = 45;

    /// What is aimed at; otherwise it is the point, and without one the parts go back to how they stood.
    Ref<SceneObject> target;
    std::optional<Vector3> point;

    /// Whether the limits allow to aim there.
    bool IsInHeading() const { return isInHeading; }
    bool IsInElevation() const { return isInElevation; }
    /// Whether the barrel points there by now.
    bool IsAimed(float degrees = 2) const;

    /// A shot throws the upper part back by so many metres, and it slides home.
    void Recoil(float metres) { recoil = metres; }

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    void SlideHome();
    std::optional<Vector3> Goal() const;
    Vector3 Barrel() const;

    Quaternion headingRest, elevationRest;
    Vector3 elevationPlace;
    float heading = 0, elevation = 0, recoil = 0;
    HeavyTurn headingSwing{.secondsToStart = 0.08f, .secondsToBrake = 0.12f}, elevationSwing = headingSwing;
    bool isInHeading = false, isInElevation = false;
};
