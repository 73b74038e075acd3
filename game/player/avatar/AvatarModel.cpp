/*
 * Binds a worn body to a head and two hands, and in each late frame sets the objects that hang on
 * it where the posed bones are. AssignIKTargets and Hold change what is remembered, and Follow
 * turns that into the three targets that the ik reads: those handed in, or the resting ones of the
 * template. OnCreated has to look up the bones before OnLateFrame can place head, chest and cuffs.
 * Accents go through Paint, where a side once shown overrules what the caller asks for.
 */
#include "game/player/avatar/AvatarModel.h"

#include "engine/Game.h"
#include "engine/animation/TrackedBody.h"
#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/scenery/Model.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/avatar/RagdollPlayerController.h"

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
    it.RunsAfter<RagdollPlayerController>();
    it.Field("ik", &AvatarModel::ik);
    it.Field("head", &AvatarModel::head);
    it.Field("chest", &AvatarModel::chest);
    it.Field("leftCuff", &AvatarModel::leftCuff);
    it.Field("rightCuff", &AvatarModel::rightCuff);
    it.Field("cuffLift", &AvatarModel::cuffLift);
    it.Field("girth", &AvatarModel::girth);
    it.Field("leftFlame", &AvatarModel::leftFlame);
    it.Field("rightFlame", &AvatarModel::rightFlame);
    it.Field("restingHead", &AvatarModel::restingHead);
    it.Field("restingLeftHand", &AvatarModel::restingLeftHand);
    it.Field("restingRightHand", &AvatarModel::restingRightHand);
    it.Field("body", &AvatarModel::body);
    it.Field("arms", &AvatarModel::arms);
    it.Field("ownArms", &AvatarModel::ownArms);
    it.Field("shade", &AvatarModel::shade);
    it.Field("deltaHandTransforms", &AvatarModel::deltaHandTransforms);
    it.Field("rightHandDelta", &AvatarModel::rightHandDelta);
    it.Field("leftHandDelta", &AvatarModel::leftHandDelta);
}

// An item's own entry replaces the general delta outright; the two are not added up.
const AvatarModel::DeltaHandTransform& AvatarModel::GetLeftHandDelta(const std::string& itemID) const {
    const WeaponsTransforms* own = FindIn(deltaHandTransforms, &WeaponsTransforms::weaponID, itemID);
    return own ? own->leftHandDelta : leftHandDelta;
}

const AvatarModel::DeltaHandTransform& AvatarModel::GetRightHandDelta(const std::string& itemID) const {
    const WeaponsTransforms* own = FindIn(deltaHandTransforms, &WeaponsTransforms::weaponID, itemID);
    return own ? own->rightHandDelta : rightHandDelta;
}

Ref<SceneObject> AvatarModel::FindTemplate(const std::string& name) {
    // Asked first, so that Template is not called for a name that the content lacks.
    if (!Game::Current()->content.Templates().contains(name))
        return {};
    const Ref<SceneObject> original = Template(name);
    // A template without an AvatarModel at its top is refused here, since callers use that
    // component without asking again.
    return original && original->Get<AvatarModel>() ? original : nullptr;
}

void AvatarModel::AssignIKTargets(Ref<SceneObject> centerEyeProxy, Ref<SceneObject> leftHandProxy,
                                  Ref<SceneObject> rightHandProxy) {
    headTarget = centerEyeProxy;
    leftTarget = leftHandProxy;
    rightTarget = rightHandProxy;
    // While the body is held this changes nothing to be seen: the new targets are kept, and
    // Hold(false) takes them up.
    Follow();
}

// Inactive parts are painted too, so that one switched on later has the right colour. With the
// default shade of 0.75, an accent channel of 0.8 ends as 0.6.
void AvatarModel::Paint(Colour accent) const {
    for (const Ref<Model>& model : object.GetAllBelow<Model>(Inactive::Include))
        model->accent = shownSide.value_or(accent) * shade;
}

void AvatarModel::ShowSide(Colour side) {
    // Has to be set before any later Paint, which from here on ignores its argument. The glow
    // below takes the side's colour without the shade.
    shownSide = side;
    Paint(side);
    // Visors and lamps too, or a rival's would be those of a friend.
    for (const Ref<Model>& model : object.GetAllBelow<Model>(Inactive::Include))
        model->SetColour("glowColour", side, "Glow");
}

void AvatarModel::WearOwnArms() const {
    /// Metres that the body gives way to a look straight down, which so meets belly and legs.
    constexpr float OutOfSight = 0.2f;
    // The body's upper arms would show beside the finer ones, and its neck and head would be in
    // the way of the player's own eyes.
    body->hiddenBones = {"UpperArm.L", "UpperArm.R", "Neck"};
    arms->name = ownArms;
    ik->drawsBack = OutOfSight;
}

void AvatarModel::Hold(bool holds) {
    // A repeated call ends here, so the resting place is not taken anew while the body is held
    // already.
    if (std::exchange(isHeld, holds) == holds)
        return;
    if (holds && headTarget) {
        const Transform& eyes = headTarget->transform;
        // Only the place over the floor comes from the eyes; the height stays that of the resting
        // head. Eyes at (0.3, 1.1, 0.1) in the body's space and a resting head at 1.6 give (0.3,
        // 1.6, 0.1), so one who was crouching stands upright.
        const Vector3 place = transform.PointToLocal(eyes.Position()).Flat();
        restingHead->transform.SetLocalPosition(place +
                                                Vector3::Up * restingHead->transform.LocalPosition().y);
        restingHead->transform.SetRotation(ik->Facing());
    }
    Follow();
    // The targets leap from one set to the other, on the way in as on the way out, so the
    // locomotion starts afresh both times.
    object.Get<LocomotionAvatarController>()->ResetAvatar();
}

void AvatarModel::Follow() const {
    // Before any targets are assigned the resting ones serve, which is why OnCreated can call
    // this. All three switch together, or the head would go with one set and the hands with the
    // other.
    const bool rests = isHeld || !headTarget;
    ik->head = rests ? restingHead : headTarget;
    ik->leftHand = rests ? restingLeftHand : leftTarget;
    ik->rightHand = rests ? restingRightHand : rightTarget;
}

void AvatarModel::OnCreated() {
    skeleton = object.Get<Skeleton>();
    headBone = skeleton->Find(ik->headBone);
    chestBone = skeleton->Find(ik->spineBones.back());
    leftHandBone = skeleton->Find(ik->leftArm.bone);
    rightHandBone = skeleton->Find(ik->rightArm.bone);
    madeLeftHand = Fingers::MadeHand(skeleton->Model(), -1).value();
    madeRightHand = Fingers::MadeHand(skeleton->Model(), 1).value();
    const auto made = [&](int bone) { return skeleton->Model().bones[std::size_t(bone)].made.origin; };
    // The flames are children of the chest, whose axes are those of the model as made, so the
    // difference of two made origins is their local place: an exhaust at (-0.1, 1.3, -0.2) and a
    // chest bone at (0, 1.2, 0) give (-0.1, 0.1, -0.2). Once is enough, as the chest then carries
    // them.
    leftFlame->transform.SetLocalPosition(made(skeleton->Find("Exhaust.L")) - made(chestBone));
    rightFlame->transform.SetLocalPosition(made(skeleton->Find("Exhaust.R")) - made(chestBone));
    Follow();
}

// By hand, since bones that are objects make every move of any other bone dearer.
void AvatarModel::OnLateFrame() {
    const Quaternion turn = TurnOf(headBone);
    // The eyes are an offset from the bone in the model's measure, so it grows with the body: 0.1
    // at a scale of 1.2 is 0.12. Only the scale's y is read, which expects a body scaled alike on
    // all axes.
    head->transform.SetPlace(skeleton->Position(headBone) + turn * (ik->eyes * transform.WorldScale().y),
                             turn);
    chest->transform.SetPlace(skeleton->Position(chestBone), TurnOf(chestBone));
    PlaceCuff(*leftCuff, leftHandBone, madeLeftHand, -1);
    PlaceCuff(*rightCuff, rightHandBone, madeRightHand, 1);
}

Quaternion AvatarModel::TurnOf(int bone) const {
    // Takes out the axes that the bone was made with. In an unturned body in its made pose the two
    // cancel out; a bone turned by 30 degrees since then leaves just those 30.
    return skeleton->Rotation(bone) * skeleton->Model().bones[std::size_t(bone)].madeTurn.Inverse();
}

// The sign is -1 for the left hand and 1 for the right, and leans the lift to that side: a
// cuffLift of 0.02 moves the cuff about 0.014 sideways and 0.014 up, in its own axes.
void AvatarModel::PlaceCuff(SceneObject& cuff, int hand, Quaternion madeHand, float sign) const {
    constexpr float AboveWrist = 0.085f;
    if (cuff.Children().empty())
        return;
    // Takes the hand's parent for the forearm, so a skeleton with another bone between them would
    // give a wrong elbow.
    const int forearm = skeleton->Model().bones[std::size_t(hand)].parent;
    const Vector3 wrist = skeleton->Position(hand), elbow = skeleton->Position(forearm);
    // The roll comes from the forearm and not from the hand, so a cuff stays put when only the
    // wrist bends or twists.
    const Quaternion turn = Quaternion::Look(wrist - elbow, (TurnOf(forearm) * madeHand).Up());
    // What is worn there sits between the thumb and the back of the hand.
    cuff.transform.SetPlace(
        MoveToward(wrist, elbow, AboveWrist) + turn * (Vector3{sign, 1, 0}.Normalized() * cuffLift), turn);
}
