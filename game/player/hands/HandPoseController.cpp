#include "game/player/hands/HandPoseController.h"

#include <algorithm>

void HandPoseController::Describe(ClassOf<HandPoseController>& it) {
    it.Field("poses", &HandPoseController::poses);
    it.Method("ApplyPoseLeftHand", &HandPoseController::ApplyPoseLeftHand);
    it.Method("ApplyPoseRightHand", &HandPoseController::ApplyPoseRightHand);
    it.Method("ClearPose", &HandPoseController::ClearPose);
}

Ref<SceneObject> HandPoseController::GetPoseByName(const std::string& poseName) const {
    const auto found =
        std::ranges::find(poses, poseName, [](const Ref<SceneObject>& pose) { return pose->Name(); });
    return found == poses.end() ? nullptr : *found;
}

Ref<SceneObject> HandPoseController::PlainPose(bool leftHand, bool closed) const {
    return GetPoseByName(std::string(leftHand ? "Left" : "Right") +
                         (closed ? "Hand_HandClosed" : "Hand_HandOpen"));
}

void HandPoseController::ApplyPose(bool leftHand, const std::string& poseName) {
    const Ref<SceneObject> closed = PlainPose(leftHand, true), named = GetPoseByName(poseName);
    (leftHand ? left : right).applied = named && named->Parent() == closed->Parent() ? named : closed;
    Show(leftHand);
}

void HandPoseController::ClearPose(bool leftHand) {
    (leftHand ? left : right).applied = nullptr;
    Show(leftHand);
}

void HandPoseController::Curl(bool leftHand, bool closed) {
    if (std::exchange((leftHand ? left : right).isClosed, closed) != closed)
        Show(leftHand);
}

void HandPoseController::Show(bool leftHand) const {
    const Hand& hand = leftHand ? left : right;
    const Ref<SceneObject> shown = hand.applied ? hand.applied : PlainPose(leftHand, hand.isClosed);
    for (const Ref<SceneObject>& pose : poses)
        if (pose->Parent() == shown->Parent())
            pose->SetActive(pose == shown);
    const Ref<SceneObject> socket =
        shown->Parent()->FindChild(leftHand ? "InterComTransform" : "InterComTransformR");
    if (const Ref<SceneObject> cuff = shown->FindChild("Cuff"); cuff && socket)
        socket->transform.SetPlace(cuff->transform.Position(), cuff->transform.Rotation());
}
