#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps its object in the player's right hand. Kept for what is shown in the hand and cannot be held.
class RightHandFollower : public Component {
public:
    static void Describe(ClassOf<RightHandFollower>& it);

    bool follow = false;

private:
    void OnLateFrame() override;
};
