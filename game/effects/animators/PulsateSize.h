#pragma once

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"
#include "game/effects/animators/Swing.h"

/// Lets its object swell and shrink by a share of its size.
class PulsateSize : public Swing {
public:
    static void Describe(ClassOf<PulsateSize>& it) { it.Inherits<Swing>(); }

private:
    void OnFirstFrame() override { initialScale = transform.LocalScale(); }
    void OnFrame() override { transform.SetLocalScale(initialScale * (1 + Swung())); }

    Vector3 initialScale;
};
