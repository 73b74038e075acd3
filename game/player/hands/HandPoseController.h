#pragma once

#include "engine/objects/SceneObject.h"

/// Shapes the hands of the avatar on its object. Each pose is a glove of its own, and one of a hand's shows.
/// Items ask for theirs by messages to the whole rig.
class HandPoseController : public Component {
public:
    static void Describe(ClassOf<HandPoseController>& it);

    /// Set by the template. Those of a hand are siblings, and two are called "LeftHand_HandOpen" and
    /// "LeftHand_HandClosed", or the same with "Right". The intercom sits where a pose has a child "Cuff".
    std::vector<Ref<SceneObject>> poses;

    Ref<SceneObject> GetPoseByName(const std::string& poseName) const;

    // Until it is cleared. For a pose that this avatar lacks the hand just closes.
    void ApplyPoseLeftHand(const std::string& poseName) { ApplyPose(true, poseName); }
    void ApplyPoseRightHand(const std::string& poseName) { ApplyPose(false, poseName); }
    void ClearPose(bool leftHand);

    /// Opens or closes a hand on which no item's pose lies.
    void Curl(bool leftHand, bool closed);

private:
    struct Hand {
        Ref<SceneObject> applied;
        bool isClosed = false;
    };

    void ApplyPose(bool leftHand, const std::string& poseName);
    Ref<SceneObject> PlainPose(bool leftHand, bool closed) const;
    void Show(bool leftHand) const;

    Hand left, right;
};
