#include "game/player/avatar/RagdollPlayerController.h"

#include "engine/animation/TrackedBody.h"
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
        body.stepping = body.headWeight = body.left.length = body.right.length = 1;
        body.Step();
        return object.Get<Ragdoll>()->Fall();
    }
    rise.Begin(body, *object.Get<Skeleton>());
    object.Get<Ragdoll>()->Rise();
}

void RagdollPlayerController::ApplyForce(Vector3 velocity) {
    constexpr float ChestHeight = 1.4f;
    // The knees give way first, or it would topple like a post.
    constexpr float Buckling = 2.4f, Sinking = 1.6f;
    const TrackedBody& body = *locomotionController->Ik;
    if (!body.ground->Below(body.head->transform.Position(), 2 * ChestHeight))
        return;
    for (const Ref<RigidBody>& limb : object.Get<Ragdoll>()->Bodies()) {
        const float height = (limb->transform.Position().y - transform.Position().y) / ChestHeight;
        const bool isKnee = limb->object.Name().starts_with("Shin");
        limb->SetVelocity(isKnee ? body.Facing().Forward() * Buckling
                                 : velocity * Clamp01(height) - Vector3::Up * (Sinking * Clamp01(height)));
    }
}

void RagdollPlayerController::OnLateFrame() {
    /// Who comes back further away than this has been brought there, and doesn't get up.
    constexpr float FarthestRise = 4;
    if (stillLying <= 0)
        return;
    const TrackedBody& body = *locomotionController->Ik;
    Skeleton& skeleton = *object.Get<Skeleton>();
    const Vector3 hips = skeleton.Position(skeleton.Find(body.hipsBone));
    stillLying = rise.DistanceTo(hips) < FarthestRise ? stillLying - FrameTime() / secondsToGetUp : 0;
    // The avatar itself has been put back on its character meanwhile.
    if (stillLying > 0)
        rise.Pose(body, skeleton, 1 - stillLying);
}
