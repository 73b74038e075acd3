#pragma once

#include "engine/objects/SceneObject.h"

/// Something that is pressed with the body, at its object's place.
class PhysicalControl : public Component {
public:
    static void Describe(ClassOf<PhysicalControl>& it) { it.Method("Click", &PhysicalControl::Click); }

    /// Presses it all the way, for players whose hands are keys.
    virtual void Click() = 0;
};
