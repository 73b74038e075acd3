#pragma once

#include "engine/objects/SceneObject.h"

class Vignette;

/// Narrows the view while the rig moves or turns, for players who get sick otherwise. It belongs below the
/// rig's head, and is as the settings say until somebody tells it otherwise.
class TunnelVisionController : public Component {
public:
    static void Describe(ClassOf<TunnelVisionController>& it);

    Ref<Vignette> tunnel;

    void ActivateTunnel();
    void DisableTunnel();
    // From 0 to 1.
    void SetCoverageLevel(float level);
    void SetFeatherLevel(float level);

private:
    void OnFirstFrame() override;
    void FollowSettings();
};
