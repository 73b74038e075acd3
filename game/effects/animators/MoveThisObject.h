#pragma once

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"
#include "game/effects/animators/Swing.h"

/// Swings its object along the world's x axis, about where it stands at first.
class MoveThisObject : public Swing {
public:
    static void Describe(ClassOf<MoveThisObject>& it);

    /// While it is set, the object flies there instead, by `speed` metres in each 1/90 s.
    Ref<SceneObject> targetPos;

private:
    void OnFirstFrame() override { tempPos = transform.Position(); }
    void OnFrame() override;

    Vector3 tempPos;
};
