#include "game/player/avatar/RagdollPlayerController.h"

#include <algorithm>

#include "engine/animation/TrackedBody.h"
#include "engine/maths/Numbers.h"
#include "engine/physics/RigidBody.h"
#include "engine/ragdolls/Ragdoll.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/hands/HandPoseController.h"

namespace {

constexpr float ChestHeight = 1.4f;

}  // namespace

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
    momentum = locomotionController->Momentum();
    locomotionController->SetEnabled(!ragdoll);
    stillLying = ragdoll ? 0 : 1;
    if (ragdoll) {
        // It may not have been posed yet, or without its legs while nobody looked. Else it falls as it was.
        if (body.detail > 0 || !locomotionController->IsSettled()) {
            locomotionController->ResetAvatar();
            body.detail = 0;
            body.stepping = body.headWeight = body.left.length = body.right.length = 1;
        }
        body.Step();
        return object.Get<Ragdoll>()->Fall();
    }
    locomotionController->ResetAvatar();
    rise.Begin(body, *object.Get<Skeleton>());
    object.Get<Ragdoll>()->Rise();
}

void RagdollPlayerController::ApplyForce(Vector3 velocity) {
    // The knees give way, and the body sinks onto them before it topples, or it would do so like a post. Hips
    // that are thrown back would pull the feet from under it.
    constexpr float Buckling = 1.6f, Sinking = 1.4f, Topples = 0.7f, Over = 0.9f;
    // Who runs falls along the run: the feet catch, and the head goes first.
    constexpr float Catches = 0.8f, Stumbles = 0.9f, Dives = 1.06f, Running = 4.5f, SinkingInARun = 1.2f;
    // In the air nothing holds the feet, and it goes limp.
    constexpr float Dangling = 0.5f, Tumbles = 0.3f;
    const TrackedBody& body = *locomotionController->Ik;
    const Vector3 buckling = body.Facing().Forward() * Buckling, run = momentum.Flat(), rise = momentum - run;
    if (!body.ground->Below(body.head->transform.Position(), 2 * ChestHeight))
        return Throw({{{0, rise - buckling * Dangling},
                       {0.5f, rise + buckling * Dangling},
                       {0.95f, rise},
                       {ChestHeight, rise + velocity * Tumbles}}});
    // Who is shot from behind would stay on the knees, were it not pushed over them.
    const Vector3 ahead = body.Facing().Forward(), over = ahead * std::max(Dot(velocity, ahead) * Over, 0.0f);
    const float sinking = Blend(Sinking, SinkingInARun, Clamp01(run.Length() / Running)) / ChestHeight;
    const auto sinks = [&](float height) { return Vector3::Up * (-sinking * height); };
    Throw({{{0, run * Catches},
            {0.5f, buckling + run * Stumbles + sinks(0.5f)},
            {0.95f, over + run + sinks(0.95f)},
            {ChestHeight, over + velocity * Topples + run * Dives + sinks(ChestHeight)}}});
}

void RagdollPlayerController::Throw(const std::array<Slice, 4>& joints) const {
    for (const Ref<RigidBody>& limb : object.Get<Ragdoll>()->Bodies()) {
        const float height = std::clamp(limb->CentreOfMass().y - transform.Position().y, 0.0f, ChestHeight);
        std::size_t above = 1;
        while (joints[above].height < height)
            ++above;
        const Slice &from = joints[above - 1], &to = joints[above];
        const float length = to.height - from.height;
        limb->SetVelocity(Blend(from.velocity, to.velocity, (height - from.height) / length));
        limb->SetTurnVelocity(Cross(Vector3::Up, (to.velocity - from.velocity).Flat() / length));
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
