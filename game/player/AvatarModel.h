#pragma once

#include <string>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"

/// The top of a template that players and bots can wear: a head and two hands that go where their targets go.
class AvatarModel : public Component {
public:
    static void Describe(ClassOf<AvatarModel>& it);

    // Set by the template. The head's origin lies between the eyes.
    Ref<SceneObject> head, leftHand, rightHand;
    /// Darkens its paint. Players' colours are made for dark panels, and in full sun orange would look yellow.
    Colour shade{0.75f, 0.75f, 0.75f};

    /// None unless there is such a template and it is an avatar, since the name may be another player's word.
    static Ref<SceneObject> FindTemplate(const std::string& name);

    void AssignIKTargets(Ref<SceneObject> centerEyeProxy, Ref<SceneObject> leftHandProxy,
                         Ref<SceneObject> rightHandProxy);
    /// Gives all its parts this accent.
    void Paint(Colour accent) const;

private:
    void OnLateFrame() override { FollowTargets(); }

    void FollowTargets() const;

    Ref<SceneObject> headTarget, leftTarget, rightTarget;
};
