#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/SceneObject.h"
#include "game/player/hands/HeadRotationFollower.h"

/// Lets its object nod and lean within its parent, but not turn: a head's hit box, or whatever follows a head.
class HeadColliderRotationFixer : public Component {
public:
    static void Describe(ClassOf<HeadColliderRotationFixer>& it) { it.RunsAfter<HeadRotationFollower>(); }

private:
    void OnLateFrame() override;
};
