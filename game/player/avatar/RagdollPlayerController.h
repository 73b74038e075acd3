#pragma once

#include <vector>

#include "engine/models/Rig.h"
#include "engine/objects/SceneObject.h"

class LocomotionAvatarController;

/// Lets the avatar on its object collapse as its `Ragdoll`, and get up again.
class RagdollPlayerController : public Component {
public:
    static void Describe(ClassOf<RagdollPlayerController>& it);

    // Set by the template.
    Ref<LocomotionAvatarController> locomotionController;
    /// Marks where the fallen body lies.
    Ref<SceneObject> tutorialAlertTransform;
    float secondsToGetUp = 1;

    /// While it is on, the avatar's object should hang on nothing that moves.
    void RagdollOn(bool ragdoll);
    bool IsRagdoll() const;
    /// Throws the upper body of a ragdoll so many metres a second. One in the air drops straight, as its
    /// player does.
    void ApplyForce(Vector3 velocity);

private:
    void OnLateFrame() override;

    /// The bones as they lay, and how much of that is still seen.
    std::vector<BonePlace> lying;
    float stillLying = 0;
    Vector3 hipsPlace;
    Quaternion hipsTurn;
};
