/*
 * Pairs the networked head and hands with the rig's anchors once, on the first frame, and then
 * moves each paired part to its anchor late in every frame. Parts that belong to other players are
 * never paired, so this component doesn't move them. The rig and all three parts have to exist by
 * the first frame.
 */
#include "game/spares/players/AvatarCameraRigSync.h"

#include "game/multiplayer/replication/PhotonViewLink.h"
#include "game/player/ZelvorPlayerController.h"

void AvatarCameraRigSync::Describe(ClassOf<AvatarCameraRigSync>& it) {
    it.Field("AvatarHead", &AvatarCameraRigSync::AvatarHead);
    it.Field("LeftHand", &AvatarCameraRigSync::LeftHand);
    it.Field("RightHand", &AvatarCameraRigSync::RightHand);
    it.Field("stage", &AvatarCameraRigSync::stage);
}

void AvatarCameraRigSync::OnFirstFrame() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    SetUpTransformFollow(*AvatarHead, *rig.centerEyeAnchor, false);
    SetUpTransformFollow(*LeftHand, *rig.leftHandAnchor, true);
    SetUpTransformFollow(*RightHand, *rig.rightHandAnchor, true);
}

void AvatarCameraRigSync::SetUpTransformFollow(SceneObject& part, SceneObject& device, bool isHand) {
    const Ref<NetworkView> view = part.Get<NetworkView>();
    if (!view)
        return LogError("The network representation '" + part.Name() +
                        "' has no NetworkView component on it.");
    if (!view->IsMine())
        return;
    followed.push_back({part, device});
    // A link that is already on the hand's anchor is used again rather than joined by a second
    // one.
    if (const Ref<PhotonViewLink> link = device.Get<PhotonViewLink>(); isHand)
        (link ? link : device.Add<PhotonViewLink>())->linkedView = view;
}

void AvatarCameraRigSync::OnLateFrame() {
    for (const auto& [part, device] : followed) {
        // Either of a pair may be gone since the first frame.
        if (!part || !device)
            continue;
        const Transform& from = device->transform;
        if (!stage) {
            part->transform.SetPlace(from.Position(), from.Rotation());
            continue;
        }
        // Goes by way of the rig's own space. With the rig at 2,0,0 and the stage at 10,0,0, both
        // unturned and unscaled, a hand at 2,1,0.5 is at 0,1,0.5 in the rig, and its part comes to
        // 10,1,0.5. The rotation likewise loses the rig's and gains the stage's.
        const Transform& rig = ZelvorPlayerController::instance->transform;
        part->transform.SetPlace(stage->transform.PointToWorld(rig.PointToLocal(from.Position())),
                                 stage->transform.Rotation() * rig.Rotation().Inverse() * from.Rotation());
    }
}
