#pragma once

#include "engine/objects/SceneObject.h"

/// Narrows the view while the rig moves or turns, for players who get sick otherwise. It belongs below the
/// rig's head.
class TunnelVisionController : public Component {
public:
    static void Describe(ClassOf<TunnelVisionController>& it);

    void ActivateTunnel();
    void DisableTunnel();
    // From 0 to 1.
    void SetCoverageLevel(float level);
    void SetFeatherLevel(float level);
};
