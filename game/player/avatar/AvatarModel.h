#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/maths/Colour.h"
#include "engine/models/ModelAsset.h"
#include "engine/objects/SceneObject.h"

class Model;
class Skeleton;
class TrackedBody;

/// The top of a template that players and bots can wear: a whole body that follows a head and two hands.
class AvatarModel : public Component {
public:
    static void Describe(ClassOf<AvatarModel>& it);

    // Set by the template.
    Ref<TrackedBody> ik;
    /// Children that go with the bones. The head's origin lies between the eyes; the cuffs are amid the
    /// forearms, with the axes of the hands.
    Ref<SceneObject> head, chest, leftCuff, rightCuff;
    /// How much thicker its forearms are than a cuff expects, as a radius in metres.
    float cuffLift = 0;
    /// How much further out things hang on it than on the soldier, in metres.
    float girth = 0;
    /// Below the chest; they are put on the bones "Exhaust.L" and "Exhaust.R".
    Ref<SceneObject> leftFlame, rightFlame;
    /// What it follows while it is held; the hands are children of that head.
    Ref<SceneObject> restingHead, restingLeftHand, restingRightHand;
    Ref<Model> body, arms;
    /// Finer than those of the body, on the same bones.
    ModelAsset ownArms;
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
    /// Gives all its parts this accent, unless it already shows its side.
    void Paint(Colour accent) const;
    /// The same with its side's colour, from now on.
    void ShowSide(Colour side);
    /// For the player inside: the finer arms take the place of the body's.
    void WearOwnArms() const;

    /// Stands at ease where it is, wherever the targets go.
    void Hold(bool holds);

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void Follow() const;
    /// How a bone has turned since the model was made.
    Quaternion TurnOf(int bone) const;
    void PlaceCuff(SceneObject& cuff, int hand, Quaternion madeHand, float sign) const;

    Ref<Skeleton> skeleton;
    int headBone = 0, chestBone = 0, leftHandBone = 0, rightHandBone = 0;
    Quaternion madeLeftHand, madeRightHand;

    Ref<SceneObject> headTarget, leftTarget, rightTarget;
    bool isHeld = false;
    std::optional<Colour> shownSide;
};
