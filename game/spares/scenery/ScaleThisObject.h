#pragma once

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"
#include "game/effects/animators/Swing.h"

/// Lets its object swell and shrink about the square of its size; at a size of 1 that is its own. Kept for
/// things that must be noticed.
class ScaleThisObject : public Swing {
public:
    static void Describe(ClassOf<ScaleThisObject>& it) { it.Inherits<Swing>(); }

private:
    void OnFirstFrame() override { tempScale = transform.LocalScale(); }
    void OnFrame() override { transform.SetLocalScale(tempScale * (tempScale.x + Swung())); }

    Vector3 tempScale;
};
