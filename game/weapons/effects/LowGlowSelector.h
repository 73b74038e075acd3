#pragma once

#include "engine/objects/SceneObject.h"

/// Shows the dimmer of an effect's two looks to players who have asked for that, each time it comes on.
class LowGlowSelector : public Component {
public:
    static void Describe(ClassOf<LowGlowSelector>& it);

    /// Either may be none.
    Ref<SceneObject> normalEffect, lowGlowEffect;

private:
    void OnEnabled() override;
};
