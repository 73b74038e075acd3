#pragma once

#include "game/match/modes/objects/VictorySight.h"

/// A rocket that waits on its pad, and rises on every peer once the match is won.
class LiftOff : public VictorySight {
public:
    static void Describe(ClassOf<LiftOff>& it);

    /// Set by the template: fire, light and thunder below it, which are hidden until then.
    Ref<SceneObject> jets;

private:
    /// Until it is a light in the sky, where the players have come to its pad.
    float SecondsToSee() const override;
    Routine Show() override;
};
