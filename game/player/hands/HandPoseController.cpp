/*
 * Keeps for each hand an applied pose, or else a curl between open and closed, and eases the shown
 * shape towards it. ApplyPose, ClearPose and Press only set the target; OnFrame does the easing
 * and hands the wrists to the TrackedBody, and OnLateFrame shapes the fingers on the Skeleton.
 * OnCreated has to fill open, closed and fingers before either can run.
 */
#include "game/player/hands/HandPoseController.h"

#include <cmath>

#include "engine/Game.h"
#include "engine/animation/TrackedBody.h"
#include "engine/maths/Numbers.h"

void HandPoseController::Describe(ClassOf<HandPoseController>& it) {
    it.Field("leftPose", &HandPoseController::leftPose);
    it.Field("rightPose", &HandPoseController::rightPose);
    it.Method("ApplyPoseLeftHand", &HandPoseController::ApplyPoseLeftHand);
    it.Method("ApplyPoseRightHand", &HandPoseController::ApplyPoseRightHand);
    it.Method("ClearPose", &HandPoseController::ClearPose);
}

void HandPoseController::OnCreated() {
    skeleton = object.Get<Skeleton>();
    body = object.Get<TrackedBody>();
    if (!body) {
        // OnFrame and OnLateFrame use body unchecked, so without one the component must not run.
        SetEnabled(false);
        return LogError(Path() + ": HandPoseController needs a TrackedBody on its object");
    }
    open = &NamedHandPose::Open();
    closed = &NamedHandPose::Closed();
    left.applied = NamedHandPose::Find(leftPose);
    right.applied = NamedHandPose::Find(rightPose);
    for (Hand* hand : {&left, &right}) {
        hand->fingers.emplace(*skeleton, hand->sign);
        hand->shown = *open;
    }
    body->left.wrist = body->right.wrist = open->wrist;
}

void HandPoseController::ApplyPose(bool leftHand, const std::string& poseName) {
    const NamedHandPose* named = NamedHandPose::Find(poseName);
    HandOn(leftHand).applied = named ? named : &NamedHandPose::Closed();
}

void HandPoseController::Press(bool leftHand, float curl, float trigger) {
    HandOn(leftHand).curl = Clamp01(curl);
    HandOn(leftHand).trigger = Clamp01(trigger);
}

const std::string& HandPoseController::PoseName(bool leftHand) const {
    const Hand& hand = leftHand ? left : right;
    // An applied pose wins; without one, a curl of exactly 0.5 still counts as open.
    return (hand.applied ? hand.applied : hand.curl > 0.5f ? closed : open)->name;
}

HandPose HandPoseController::Wanted(const Hand& hand) const {
    if (!hand.applied)
        return Blend(*open, *closed, hand.curl);
    HandPose pose = *hand.applied;
    // A row whose pulled equals a default FingerPose has no shape for the trigger, so its index
    // finger stays as posed.
    if (hand.isOnTrigger && hand.applied->pulled != FingerPose())
        pose.index = Blend(pose.index, hand.applied->pulled, hand.trigger);
    return pose;
}

// The wrists move before the arms are solved, and the fingers after they were animated.
void HandPoseController::OnFrame() {
    constexpr float EasingRate = 28;
    // Real hands move in a pause too.
    const float share = 1 - std::exp(-EasingRate * Game::Current()->clock.RealFrameTime());
    for (Hand* hand : {&left, &right})
        hand->shown = Blend(hand->shown, Wanted(*hand), share);
    body->left.wrist = left.shown.wrist;
    body->right.wrist = right.shown.wrist;
}

void HandPoseController::OnLateFrame() {
    // From detail 2 on the fingers are left alone, but OnFrame goes on easing, so the shape is up
    // to date when detail falls again.
    if (body->detail >= 2)
        return;
    for (Hand* hand : {&left, &right})
        hand->fingers->Shape(*skeleton, hand->shown);
}
