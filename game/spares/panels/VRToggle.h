#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/panels/Switch.h"

/// A switch that turns as soon as the trigger goes down. Kept for panels that stand in a level.
class VRToggle : public Switch {
public:
    static void Describe(ClassOf<VRToggle>& it) { it.Inherits<Switch>(); }

    bool Enabled() const { return IsOn(); }
    void Activate() { Flip(); }

    using Switch::Press;
    void Press(Vector2 /*point*/) override { Activate(); }
    void Release(Vector2 /*point*/, bool /*isOver*/) override {}
};
