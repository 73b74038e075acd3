#include "game/player/avatar/AvatarNetworkSync.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/player/hands/HandPoseController.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/world/WorldEditor.h"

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
}

void AvatarNetworkSync::OnLateFrame() {
    const Ref<ZelvorCharacter> character = object.Get<ZelvorCharacter>();
    const Ref<ZelvorPlayerController> rig = character->myPlayerController;
    if (!rig)
        return CloseFullHands();
    if (character->ownerIsInTactical && !WorldEditor::instance) {
        if (rig->LocalAvatar)
            Copy(*rig->LocalAvatar, object);
        Copy(*rig->centerEyeAnchor, *TacticalHead);
    } else {
        Copy(rig->object, object);
        Copy(*rig->centerEyeAnchor, *AvatarHead);
    }
    Copy(*rig->leftHandAnchor, *AvatarLeftHand);
    Copy(*rig->rightHandAnchor, *AvatarRightHand);
}

void AvatarNetworkSync::CloseFullHands() const {
    const Ref<SceneObject> body = object.Get<VisualStatus>()->avatar;
    if (const Ref<HandPoseController> poses = body ? body->Get<HandPoseController>() : nullptr)
        for (const Ref<SceneObject>& hand : {AvatarLeftHand, AvatarRightHand})
            poses->Curl(hand == AvatarLeftHand, bool(hand->GetBelow<WeaponNetManager>()));
}
