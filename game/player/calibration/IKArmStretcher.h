#pragma once

#include "engine/objects/Component.h"

/// Lengthens each arm of the avatar on its object while the player reaches further than it can.
class IKArmStretcher : public Component {
public:
    static void Describe(ClassOf<IKArmStretcher>& it);

    /// In metres from the shoulder: from here on an arm grows, by this share of its length for each further
    /// one.
    float armLength = 0.5f;
    float stretchMultiplier = 1.5f;
    /// A controller may have been left on a table.
    float mostStretch = 1.8f;

private:
    void OnFrame() override;
};
