#pragma once

#include "engine/objects/SceneObject.h"

/// On a PC, lets the `Model` on its object keep its detail for longer, and never vanish.
class LODPCSwitcher : public Component {
public:
    static void Describe(ClassOf<LODPCSwitcher>& it);

    /// It keeps it until it is a speck.
    bool disableLowerLODs = false;

private:
    void OnFirstFrame() override;
};
