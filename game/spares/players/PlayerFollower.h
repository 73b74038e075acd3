#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps its object a metre to the left of the player's head. Kept for what accompanies the player.
class PlayerFollower : public Component {
public:
    static void Describe(ClassOf<PlayerFollower>& it);

    bool follow = true;

private:
    void OnLateFrame() override;
};
