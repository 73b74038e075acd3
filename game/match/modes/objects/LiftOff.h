#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// A rocket that waits on its pad, and rises on every peer once the match is won.
class LiftOff : public Component {
public:
    static void Describe(ClassOf<LiftOff>& it);

    /// Until it is a light in the sky.
    static constexpr float SecondsToSee = 9;

    /// Set by the template: fire, light and thunder below it, which are hidden until then.
    Ref<SceneObject> jets;

private:
    void OnFirstFrame() override;
    Routine Rise();
};
