#pragma once

#include "engine/objects/SceneObject.h"

/// In the build whose players have the strongest machines, lets all below its object throw and show shadows.
/// Kept for a build for weaker devices, where little throws shadows.
class ShadowController : public Component {
public:
    static void Describe(ClassOf<ShadowController>& it);

    bool findRenderers = true;

private:
    void OnFirstFrame() override;
};
