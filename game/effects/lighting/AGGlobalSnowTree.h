#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Climate.h"

/// Lets snow lie on all materials that stand outdoors as "Tree", for as long as it is on.
class AGGlobalSnowTree : public Component {
public:
    static void Describe(ClassOf<AGGlobalSnowTree>& it) {
        it.Field("SnowTreeIntensity", &AGGlobalSnowTree::SnowTreeIntensity);
        it.Field("SnowTreeOffset", &AGGlobalSnowTree::SnowTreeOffset);
        it.Field("SnowTreeContrast", &AGGlobalSnowTree::SnowTreeContrast);
        it.Field("SnowTreeArrowDirection", &AGGlobalSnowTree::SnowTreeArrowDirection);
    }

    /// As in `Climate::Snow`.
    float SnowTreeIntensity = 1, SnowTreeOffset = 1, SnowTreeContrast = 1, SnowTreeArrowDirection = 1;

private:
    void OnFrame() override {
        climate->treeSnow = {SnowTreeIntensity, SnowTreeOffset, SnowTreeContrast, SnowTreeArrowDirection};
    }
    void OnDisabled() override { climate->treeSnow = {}; }
};
