#include "game/player/avatar/AvatarModel.h"

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/scenery/Model.h"
#include "engine/time/Tween.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/avatar/LocomotionAvatarController.h"

namespace {

constexpr float FallSeconds = 0.6f;
/// Short of flat, so that head and shoulders rest on the ground and not in it.
constexpr float FallDegrees = 83;

void Follow(SceneObject& part, Ref<SceneObject> target) {
    if (target)
        part.transform.SetPlace(target->transform.Position(), target->transform.Rotation());
}

}  // namespace

void AvatarModel::DeltaHandTransform::Describe(ClassOf<DeltaHandTransform>& it) {
    it.Field("deltaLocalPosition", &DeltaHandTransform::deltaLocalPosition);
    it.Field("deltaLocalRotation", &DeltaHandTransform::deltaLocalRotation);
}

void AvatarModel::WeaponsTransforms::Describe(ClassOf<WeaponsTransforms>& it) {
    it.Field("weaponID", &WeaponsTransforms::weaponID);
    it.Field("rightHandDelta", &WeaponsTransforms::rightHandDelta);
    it.Field("leftHandDelta", &WeaponsTransforms::leftHandDelta);
}

void AvatarModel::Describe(ClassOf<AvatarModel>& it) {
    it.RunsAfter<VRInteractor>();
    it.Field("head", &AvatarModel::head);
    it.Field("leftHand", &AvatarModel::leftHand);
    it.Field("rightHand", &AvatarModel::rightHand);
    it.Field("shade", &AvatarModel::shade);
    it.Field("deltaHandTransforms", &AvatarModel::deltaHandTransforms);
    it.Field("rightHandDelta", &AvatarModel::rightHandDelta);
    it.Field("leftHandDelta", &AvatarModel::leftHandDelta);
}

const AvatarModel::DeltaHandTransform& AvatarModel::GetLeftHandDelta(const std::string& itemID) const {
    const WeaponsTransforms* own = FindIn(deltaHandTransforms, &WeaponsTransforms::weaponID, itemID);
    return own ? own->leftHandDelta : leftHandDelta;
}

const AvatarModel::DeltaHandTransform& AvatarModel::GetRightHandDelta(const std::string& itemID) const {
    const WeaponsTransforms* own = FindIn(deltaHandTransforms, &WeaponsTransforms::weaponID, itemID);
    return own ? own->rightHandDelta : rightHandDelta;
}

Ref<SceneObject> AvatarModel::FindTemplate(const std::string& name) {
    if (!Game::Current()->content.Templates().contains(name))
        return {};
    const Ref<SceneObject> original = Template(name);
    return original && original->Get<AvatarModel>() ? original : nullptr;
}

void AvatarModel::AssignIKTargets(Ref<SceneObject> centerEyeProxy, Ref<SceneObject> leftHandProxy,
                                  Ref<SceneObject> rightHandProxy) {
    headTarget = centerEyeProxy;
    leftTarget = leftHandProxy;
    rightTarget = rightHandProxy;
    FollowTargets();
}

void AvatarModel::Paint(Colour accent) const {
    for (const Ref<Model>& model : object.GetAllBelow<Model>(Inactive::Include))
        model->accent = accent * shade;
}

void AvatarModel::Hold(bool holds) {
    SetEnabled(!holds);
    const Ref<LocomotionAvatarController> torso = object.Get<LocomotionAvatarController>();
    torso->SetEnabled(!holds);
    torso->TeleportCompleted();
}

void AvatarModel::Fall(Vector3 direction) {
    if (std::exchange(hasFallen, true))
        return;
    Hold(true);
    const Vector3 way = direction.Flat().LengthSquared() > 1e-4f ? direction.Flat() : -transform.Forward();
    const Vector3 axis = Cross(Vector3::Up, way.Normalized());
    StartTween(*this, "Fall", FallSeconds, [this, axis, upright = transform.Rotation()](float progress) {
        if (hasFallen)
            transform.SetRotation(Quaternion::AngleAxis(FallDegrees * progress * progress, axis) * upright);
    });
}

void AvatarModel::Rise() {
    if (!std::exchange(hasFallen, false))
        return;
    transform.SetLocalPlace({}, {}, transform.LocalScale());
    Hold(false);
}

void AvatarModel::FollowTargets() const {
    Follow(*head, headTarget);
    Follow(*leftHand, leftTarget);
    Follow(*rightHand, rightTarget);
}
