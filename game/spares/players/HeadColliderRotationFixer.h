#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/SceneObject.h"
#include "game/spares/players/HeadRotationFollower.h"

/// Lets its object, such as a head's hit box, nod and lean within its parent, but not turn. Kept for heads
/// without a skeleton.
class HeadColliderRotationFixer : public Component {
public:
    static void Describe(ClassOf<HeadColliderRotationFixer>& it) { it.RunsAfter<HeadRotationFollower>(); }

private:
    void OnLateFrame() override;
};
