/*
 * In each late frame puts a character's parts where the rig that controls it has its head and
 * hands; a character without a rig shows the hand poses it was told of instead. Places are written
 * straight into the character's objects, while poses go by remote call, and only when one has
 * changed. The same `poses` holds what was last told at the owner and what was last heard
 * elsewhere.
 */
#include "game/player/avatar/AvatarNetworkSync.h"

#include "engine/network/Network.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/player/hands/HandPoseController.h"
#include "game/player/hands/LooseHand.h"

namespace {

void Copy(const SceneObject& from, SceneObject& to) {
    to.transform.SetPlace(from.transform.Position(), from.transform.Rotation());
}

}  // namespace

void AvatarNetworkSync::Describe(ClassOf<AvatarNetworkSync>& it) {
    it.Field("AvatarHead", &AvatarNetworkSync::AvatarHead);
    it.Field("AvatarLeftHand", &AvatarNetworkSync::AvatarLeftHand);
    it.Field("AvatarRightHand", &AvatarNetworkSync::AvatarRightHand);
    it.Field("TacticalHead", &AvatarNetworkSync::TacticalHead);
    it.Field("xOffset", &AvatarNetworkSync::xOffset);
    // Both hands share one call because just the latest is kept; with a call for each hand, one
    // pose would push out the other.
    it.Remote("SetHandPosesNetworked", &AvatarNetworkSync::SetHandPosesNetworked, From::Owner, Kept::Latest);
    it.RunsAfter<VRInteractor>();
}

void AvatarNetworkSync::OnLateFrame() {
    const Ref<ZelvorCharacter> character = object.Get<ZelvorCharacter>();
    const Ref<ZelvorPlayerController> rig = character->myPlayerController;
    if (!rig)
        return ShowPoses();
    // A giant away from the table leaves the character with the body that stays behind, and
    // AvatarHead is not set from the eyes.
    if (character->ownerIsInTactical && !PlaceRules::Here().isOnTable) {
        if (rig->LocalAvatar)
            Copy(*rig->LocalAvatar, object);
        Copy(*rig->centerEyeAnchor, *TacticalHead);
    } else {
        // The root goes first: moved later, it would carry along the parts below it that were
        // already placed.
        Copy(rig->object, object);
        Copy(*rig->centerEyeAnchor, *AvatarHead);
    }
    CopyHand(*rig->LeftHand, *AvatarLeftHand);
    CopyHand(*rig->RightHand, *AvatarRightHand);
    if (rig->LocalAvatar)
        TellPoses(*rig->LocalAvatar);
}

void AvatarNetworkSync::CopyHand(const VRInteractor& hand, SceneObject& to) const {
    // What a hand carries hangs on its copy; on a grip or a handle it is the hand that is moved.
    const bool carries = hand.heldItem && hand.heldItem->canBeHeld;
    Copy(carries ? hand.object : *hand.ikTarget, to);
    // Copy has just set the rotation afresh, so the pitch does not add up from frame to frame.
    if (xOffset != 0)
        to.transform.Turn({xOffset, 0, 0});
}

void AvatarNetworkSync::TellPoses(const SceneObject& ownBody) {
    const HandPoseController& hands = *ownBody.Get<HandPoseController>();
    // Both sides start from "HandOpen", so nothing is sent until a hand first leaves that pose.
    if (hands.PoseName(true) == poses[0] && hands.PoseName(false) == poses[1])
        return;
    poses = {hands.PoseName(true), hands.PoseName(false)};
    Call(To::OthersBuffered, &AvatarNetworkSync::SetHandPosesNetworked, poses[0], poses[1]);
}

void AvatarNetworkSync::SetHandPosesNetworked(const std::string& left, const std::string& right) {
    poses = {left, right};
    // Forgetting the body makes the next ShowPoses apply the new poses, even if no body is there
    // yet.
    posed = nullptr;
}

void AvatarNetworkSync::ShowPoses() {
    const Ref<SceneObject> body = object.Get<VisualStatus>()->avatar;
    // Goes on only for a body that has not shown these poses: after a new call, or when the avatar
    // was exchanged.
    if (!body || std::exchange(posed, body) == body)
        return;
    for (const bool isLeft : {true, false}) {
        const std::string& pose = poses[isLeft ? 0 : 1];
        body->Get<HandPoseController>()->ApplyPose(isLeft, pose);
        (isLeft ? AvatarLeftHand : AvatarRightHand)->GetBelow<LooseHand>(Inactive::Include)->SetPose(pose);
    }
}
