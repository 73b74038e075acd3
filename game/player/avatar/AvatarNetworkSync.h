#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps this player's own character on the rig that has taken control of it. The others see it from there.
class AvatarNetworkSync : public Component {
public:
    static void Describe(ClassOf<AvatarNetworkSync>& it);

    /// Set by the template: the parts of the character whose places travel.
    Ref<SceneObject> AvatarHead, AvatarLeftHand, AvatarRightHand;
    /// Travels in place of the head while the player is a giant, whose body stays where it stood.
    Ref<SceneObject> TacticalHead;

private:
    void OnLateFrame() override;
    /// On the other peers, where weapons hang on these hands.
    void CloseFullHands() const;
};
