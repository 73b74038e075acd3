#pragma once

#include "engine/objects/SceneObject.h"

/// Lets the hit box beside it nod and lean within its parent, but not turn.
class HeadColliderRotationFixer : public Component {
public:
    static void Describe(ClassOf<HeadColliderRotationFixer>&) {}

private:
    void OnLateFrame() override;
};
