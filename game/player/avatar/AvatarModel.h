#pragma once

#include <string>
#include <vector>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"

/// The top of a template that players and bots can wear: a head and two hands that go where their targets go.
class AvatarModel : public Component {
public:
    static void Describe(ClassOf<AvatarModel>& it);

    // Set by the template. The head's origin lies between the eyes.
    Ref<SceneObject> head, leftHand, rightHand;
    /// Darkens its paint. Players' colours are made for dark panels, and in full sun orange would look
    /// yellow.
    Colour shade{0.75f, 0.75f, 0.75f};

    /// Added to where a hand sits on what it holds.
    struct DeltaHandTransform {
        Vector3 deltaLocalPosition;
        /// Euler angles.
        Vector3 deltaLocalRotation;

        static void Describe(ClassOf<DeltaHandTransform>& it);
    };
    struct WeaponsTransforms {
        std::string weaponID;
        DeltaHandTransform rightHandDelta, leftHandDelta;

        static void Describe(ClassOf<WeaponsTransforms>& it);
    };
    std::vector<WeaponsTransforms> deltaHandTransforms;
    /// For what is not in that list.
    DeltaHandTransform rightHandDelta, leftHandDelta;

    const DeltaHandTransform& GetLeftHandDelta(const std::string& itemID) const;
    const DeltaHandTransform& GetRightHandDelta(const std::string& itemID) const;

    /// None unless there is such a template and it is an avatar, since the name may be another player's word.
    static Ref<SceneObject> FindTemplate(const std::string& name);

    void AssignIKTargets(Ref<SceneObject> centerEyeProxy, Ref<SceneObject> leftHandProxy,
                         Ref<SceneObject> rightHandProxy);
    /// Gives all its parts this accent.
    void Paint(Colour accent) const;

    /// Keeps its pose, wherever the targets go.
    void Hold(bool holds);
    /// Topples that way and stays down. Nothing happens to one that lies already.
    void Fall(Vector3 direction);
    /// Stands on its parent again, at once.
    void Rise();

private:
    void OnLateFrame() override { FollowTargets(); }

    void FollowTargets() const;

    Ref<SceneObject> headTarget, leftTarget, rightTarget;
    bool hasFallen = false;
};
