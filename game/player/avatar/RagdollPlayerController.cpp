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
    constexpr float ChestHeight = 1.4f, KneeHeight = 0.5f;
    // The knees give way first and the feet stay, or it would topple like a post.
    constexpr float Buckling = 1.6f, Sinking = 2;
    const TrackedBody& body = *locomotionController->Ik;
    if (!body.ground->Below(body.head->transform.Position(), 2 * ChestHeight))
        return;
    const Vector3 knees = body.Facing().Forward() * Buckling;
    for (const Ref<RigidBody>& limb : object.Get<Ragdoll>()->Bodies()) {
        const float height = limb->transform.Position().y - transform.Position().y;
        const bool isShin = height < KneeHeight;
        const float share =
            isShin ? height / KneeHeight : Clamp01((height - KneeHeight) / (ChestHeight - KneeHeight));
        const Vector3 from = isShin ? Vector3::Zero : knees, to = isShin ? knees : velocity;
        limb->SetVelocity(Blend(from, to, share) - Vector3::Up * (Sinking * Clamp01(height / ChestHeight)));
        limb->SetTurnVelocity(
            Cross(Vector3::Up, (to - from) / (isShin ? KneeHeight : ChestHeight - KneeHeight)));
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
