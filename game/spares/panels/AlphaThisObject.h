#pragma once

#include "engine/maths/Numbers.h"
#include "engine/objects/SceneObject.h"
#include "engine/panels/Group.h"
#include "game/effects/animators/Swing.h"

/// Lets the element of a panel pulse, by the `Group` on its object. Kept for signs that must be noticed.
class AlphaThisObject : public Swing {
public:
    static void Describe(ClassOf<AlphaThisObject>& it) { it.Inherits<Swing>(); }

private:
    void OnFirstFrame() override { tempVal = object.Get<Group>()->Alpha(); }
    void OnFrame() override { object.Get<Group>()->SetAlpha(Clamp01((tempVal + Swung()) * tempVal)); }

    float tempVal = 1;
};
