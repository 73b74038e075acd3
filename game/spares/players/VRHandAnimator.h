#pragma once

#include <string>

#include "engine/animation/Animator.h"
#include "engine/objects/SceneObject.h"

/// Closes the model of its hand while trigger or grip is pressed: the animator's "State" is 1 then, else 0.
/// Kept for rigs without an avatar.
class VRHandAnimator : public Component {
public:
    static void Describe(ClassOf<VRHandAnimator>& it) {
        it.Field("handAnim", &VRHandAnimator::handAnim);
        it.Method("InputReceived", &VRHandAnimator::InputReceived);
    }

    Ref<Animator> handAnim;

    void InputReceived(const std::string& action) {
        const bool closes = action == "ACTION" || action == "PICKUP_DROP";
        if (handAnim && (closes || action == "ACTIONReleased" || action == "PICKUP_DROPReleased"))
            handAnim->Set("State", closes ? 1 : 0);
    }
};
