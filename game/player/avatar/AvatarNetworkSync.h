#pragma once

#include <array>
#include <string>

#include "engine/objects/SceneObject.h"

class VRInteractor;

/// Keeps this player's own character on the rig that has taken control of it. The others see it from there.
class AvatarNetworkSync : public Component {
public:
    static void Describe(ClassOf<AvatarNetworkSync>& it);

    /// Set by the template: the parts of the character whose places travel.
    Ref<SceneObject> AvatarHead, AvatarLeftHand, AvatarRightHand;
    /// Travels in place of the head while the player is a giant, whose body stays where it stood.
    Ref<SceneObject> TacticalHead;
    /// Degrees by which the hands are pitched for the others.
    float xOffset = 0;

private:
    void OnLateFrame() override;

    void CopyHand(const VRInteractor& hand, SceneObject& to) const;
    void TellPoses(const SceneObject& ownBody);
    void SetHandPosesNetworked(const std::string& left, const std::string& right);
    /// On the other peers.
    void ShowPoses();

    /// Of the left hand and the right one, as the others have been told.
    std::array<std::string, 2> poses{"HandOpen", "HandOpen"};
    /// The body that shows them already.
    Ref<SceneObject> posed;
};
