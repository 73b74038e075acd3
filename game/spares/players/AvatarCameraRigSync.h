#pragma once

#include "engine/objects/SceneObject.h"

/// For a networked head and hands that each have a view of their own, in place of `AvatarNetworkSync`: those
/// of this player follow its rig, and its hands go by their views in a `NetworkReference`. Kept for avatars
/// without a body.
class AvatarCameraRigSync : public Component {
public:
    static void Describe(ClassOf<AvatarCameraRigSync>& it);

    Ref<SceneObject> AvatarHead, LeftHand, RightHand;
    /// They move about this object, as head and hands move about the rig: a puppet of the player. Without one
    /// they are where the player is.
    Ref<SceneObject> stage;

private:
    struct Following {
        Ref<SceneObject> part, device;
    };

    void OnFirstFrame() override;
    void OnLateFrame() override;

    void SetUpTransformFollow(SceneObject& part, SceneObject& device, bool isHand);

    std::vector<Following> followed;
};
