#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps its object in the player's right hand.
class RightHandFollower : public Component {
public:
    static void Describe(ClassOf<RightHandFollower>& it);

    bool follow = false;

private:
    void OnLateFrame() override;
};
