#include "game/player/avatar/RagdollPlayerController.h"

#include "engine/animation/TrackedBody.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/physics/RigidBody.h"
#include "engine/ragdolls/Ragdoll.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/hands/HandPoseController.h"

void RagdollPlayerController::Describe(ClassOf<RagdollPlayerController>& it) {
    it.RunsAfter<HandPoseController>();
    it.Field("locomotionController", &RagdollPlayerController::locomotionController);
    it.Field("tutorialAlertTransform", &RagdollPlayerController::tutorialAlertTransform);
    it.Field("secondsToGetUp", &RagdollPlayerController::secondsToGetUp);
    it.Method("RagdollOn", &RagdollPlayerController::RagdollOn);
}

bool RagdollPlayerController::IsRagdoll() const {
    return object.Get<Ragdoll>()->HasFallen();
}

void RagdollPlayerController::RagdollOn(bool ragdoll) {
    if (ragdoll == IsRagdoll())
        return;
    TrackedBody& body = *locomotionController->Ik;
    locomotionController->SetEnabled(!ragdoll);
    locomotionController->ResetAvatar();
    stillLying = ragdoll ? 0 : 1;
    if (ragdoll) {
        // It may not have been posed yet, or without its legs while nobody looked.
        body.detail = 0;
        body.stepping = body.backWeight = body.left.length = body.right.length = 1;
        body.Step();
        return object.Get<Ragdoll>()->Fall();
    }
    Skeleton& skeleton = *object.Get<Skeleton>();
    lying.clear();
    for (int bone = 0; bone < std::ssize(skeleton.Model().bones); bone++)
        lying.push_back(skeleton.Local(bone));
    hipsPlace = skeleton.Position(skeleton.Find(body.hipsBone));
    hipsTurn = skeleton.Rotation(skeleton.Find(body.hipsBone));
    object.Get<Ragdoll>()->Rise();
}

void RagdollPlayerController::ApplyForce(Vector3 velocity) {
    constexpr float ChestHeight = 1.4f;
    const Vector3 head = locomotionController->Ik->head->transform.Position();
    if (!locomotionController->Ik->ground->Below(head, 2 * ChestHeight))
        return;
    for (const Ref<RigidBody>& limb : object.Get<Ragdoll>()->Bodies())
        limb->SetVelocity(velocity *
                          Clamp01((limb->transform.Position().y - transform.Position().y) / ChestHeight));
}

void RagdollPlayerController::OnLateFrame() {
    /// Who comes back further away than this has been brought there, and doesn't get up.
    constexpr float FarthestRise = 4;
    if (stillLying <= 0)
        return;
    Skeleton& skeleton = *object.Get<Skeleton>();
    const int hips = skeleton.Find(locomotionController->Ik->hipsBone);
    const Vector3 place = skeleton.Position(hips);
    const Quaternion turn = skeleton.Rotation(hips);
    stillLying = Distance(place, hipsPlace) < FarthestRise ? stillLying - FrameTime() / secondsToGetUp : 0;
    const float share = Eased(Ease::Smooth, Clamp01(stillLying));
    for (int bone = 0; bone < std::ssize(lying); bone++)
        skeleton.SetLocal(bone, Blend(skeleton.Local(bone), lying[std::size_t(bone)], share));
    // The avatar itself has been put back on its character meanwhile.
    skeleton.SetPosition(hips, Blend(place, hipsPlace, share));
    skeleton.SetRotation(hips, Slerp(turn, hipsTurn, share));
}
