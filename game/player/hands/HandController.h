#pragma once

#include "engine/objects/SceneObject.h"

/// Closes the avatar's hand while the rig's hand on its object holds something, or squeezes grip or trigger.
class HandController : public Component {
public:
    static void Describe(ClassOf<HandController>&) {}

    /// It rests on something that the other hand holds.
    bool isSteadying = false;

private:
    void OnLateFrame() override;
};
