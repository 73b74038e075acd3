#pragma once

#include <array>

#include "engine/objects/SceneObject.h"
#include "game/player/avatar/GettingUp.h"

class LocomotionAvatarController;

/// Lets the avatar on its object collapse as its `Ragdoll`, and get up again.
class RagdollPlayerController : public Component {
public:
    static void Describe(ClassOf<RagdollPlayerController>& it);

    // Set by the template.
    Ref<LocomotionAvatarController> locomotionController;
    /// Marks where the fallen body lies.
    Ref<SceneObject> tutorialAlertTransform;
    float secondsToGetUp = 1.3f;

    /// While it is on, the avatar's object should hang on nothing that moves.
    void RagdollOn(bool ragdoll);
    bool IsRagdoll() const;
    /// Throws the upper body of a ragdoll so many metres a second, beside what it ran. One in the air
    /// tumbles, but drops straight, as its player does.
    void ApplyForce(Vector3 velocity);

private:
    struct Slice {
        float height;
        Vector3 velocity;
    };

    void OnLateFrame() override;
    /// From the feet up; what is between two of them moves with both.
    void Throw(const std::array<Slice, 4>& joints) const;

    /// As it fell.
    Vector3 momentum;
    GettingUp rise;
    /// How much of it is yet to be done.
    float stillLying = 0;
};
