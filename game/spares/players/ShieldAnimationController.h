#pragma once

#include "engine/animation/TrackedBody.h"
#include "engine/objects/SceneObject.h"

/// Lets a body hold a shield: its left hand goes where that is. Kept for bodies that carry a shield.
class ShieldAnimationController : public Component {
public:
    static void Describe(ClassOf<ShieldAnimationController>& it) {
        it.Field("Ik", &ShieldAnimationController::Ik);
        it.Field("followTarget", &ShieldAnimationController::followTarget);
        it.Field("avatar", &ShieldAnimationController::avatar);
    }

    Ref<TrackedBody> Ik;
    Ref<SceneObject> followTarget;
    /// It is set back and down, behind the shield.
    Ref<SceneObject> avatar;

private:
    void OnFirstFrame() override {
        Ik->leftHand = followTarget;
        avatar->transform.SetLocalPosition({0, -0.208f, -0.305f});
    }
};
