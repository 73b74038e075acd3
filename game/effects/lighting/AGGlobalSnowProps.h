#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Climate.h"

/// Lets snow lie on all materials that stand outdoors as "Prop", for as long as it is on.
class AGGlobalSnowProps : public Component {
public:
    static void Describe(ClassOf<AGGlobalSnowProps>& it) {
        it.Field("SnowPropsIntensity", &AGGlobalSnowProps::SnowPropsIntensity);
        it.Field("SnowPropsOffset", &AGGlobalSnowProps::SnowPropsOffset);
        it.Field("SnowPropsContrast", &AGGlobalSnowProps::SnowPropsContrast);
    }

    /// As in `Climate::Snow`.
    float SnowPropsIntensity = 1, SnowPropsOffset = 1, SnowPropsContrast = 1;

private:
    void OnFrame() override { climate->propSnow = {SnowPropsIntensity, SnowPropsOffset, SnowPropsContrast}; }
    void OnDisabled() override { climate->propSnow = {}; }
};
