/*
 * Copies the places of the player's rig to the character and its head and hands in each late
 * frame, so that these hold what the rig has done in that frame.
 */
#include "game/player/AvatarNetworkSync.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

void Copy(const SceneObject& from, SceneObject& to) {
    to.transform.SetPlace(from.transform.Position(), from.transform.Rotation());
}

}  // namespace

void AvatarNetworkSync::Describe(ClassOf<AvatarNetworkSync>& it) {
    it.Field("AvatarHead", &AvatarNetworkSync::AvatarHead);
    it.Field("AvatarLeftHand", &AvatarNetworkSync::AvatarLeftHand);
    it.Field("AvatarRightHand", &AvatarNetworkSync::AvatarRightHand);
}

void AvatarNetworkSync::OnLateFrame() {
    const Ref<ZelvorPlayerController> rig = object.Get<ZelvorCharacter>()->myPlayerController;
    // A character without a rig keeps the places it has.
    if (!rig)
        return;
    // The body goes first, since moving it later would carry along whatever hangs below it.
    Copy(rig->object, object);
    Copy(*rig->centerEyeAnchor, *AvatarHead);
    Copy(*rig->leftHandAnchor, *AvatarLeftHand);
    Copy(*rig->rightHandAnchor, *AvatarRightHand);
}
