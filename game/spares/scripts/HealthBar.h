#pragma once

#include "engine/objects/Component.h"

/// A bar over somebody's head. Kept for those who are no actors, and so have no `ActorHealthBar`.
class HealthBar : public Component {
public:
    static void Describe(ClassOf<HealthBar>& it);

    /// Turns its face to the player, upright in the player's view.
    void AlignCamera();
};
