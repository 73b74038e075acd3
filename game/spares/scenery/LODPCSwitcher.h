#pragma once

#include "engine/objects/SceneObject.h"

/// On a PC, lets the `Model` on its object keep its detail for longer, and never vanish. Kept for models
/// whose coarse forms are made for weaker devices.
class LODPCSwitcher : public Component {
public:
    static void Describe(ClassOf<LODPCSwitcher>& it);

    /// It keeps it until it is a speck.
    bool disableLowerLODs = false;

private:
    void OnFirstFrame() override;
};
