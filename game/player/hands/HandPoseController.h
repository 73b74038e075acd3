#pragma once

#include "engine/objects/SceneObject.h"
#include "game/player/hands/HandPoses.h"

class TrackedBody;

/// Shapes the hands of the avatar on its object, and eases them from one shape into the next. An empty hand
/// curls as far as it is told; what it holds asks for a pose by a message to the whole rig.
class HandPoseController : public Component {
public:
    static void Describe(ClassOf<HandPoseController>& it);

    /// Set by the scene, for a figure on show: poses that it has from the start.
    std::string leftPose, rightPose;

    // Until it is cleared. For a pose that there isn't the hand just closes.
    void ApplyPoseLeftHand(const std::string& poseName) { ApplyPose(true, poseName); }
    void ApplyPoseRightHand(const std::string& poseName) { ApplyPose(false, poseName); }
    void ApplyPose(bool leftHand, const std::string& poseName);
    void ClearPose(bool leftHand) { HandOn(leftHand).applied = nullptr; }

    /// From 0 to 1: how far a hand without a pose is closed, and how far its trigger is pulled.
    void Press(bool leftHand, float curl, float trigger);
    /// What others need to know of a hand: the pose that is nearest to it.
    const std::string& PoseName(bool leftHand) const;

protected:
    struct Hand {
        float sign = 0;
        const NamedHandPose* applied = nullptr;
        float curl = 0, trigger = 0;
        /// Its index finger follows the trigger.
        bool isOnTrigger = false;
        HandPose shown;
        std::optional<Fingers> fingers;
    };
    Hand& HandOn(bool leftHand) { return leftHand ? left : right; }

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnLateFrame() override;

    HandPose Wanted(const Hand& hand) const;

    Ref<Skeleton> skeleton;
    Ref<TrackedBody> body;
    const NamedHandPose *open = nullptr, *closed = nullptr;
    Hand left{-1}, right{1};
};
