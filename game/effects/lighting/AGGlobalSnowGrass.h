#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Climate.h"

/// Lets snow lie on all materials that stand outdoors as "Grass", for as long as it is on.
class AGGlobalSnowGrass : public Component {
public:
    static void Describe(ClassOf<AGGlobalSnowGrass>& it) {
        it.Field("SnowGrassIntensity", &AGGlobalSnowGrass::SnowGrassIntensity);
        it.Field("SnowGrassOffset", &AGGlobalSnowGrass::SnowGrassOffset);
        it.Field("SnowGrassContrast", &AGGlobalSnowGrass::SnowGrassContrast);
    }

    /// As in `Climate::Snow`.
    float SnowGrassIntensity = 1, SnowGrassOffset = 1, SnowGrassContrast = 1;

private:
    void OnFrame() override { climate->grassSnow = {SnowGrassIntensity, SnowGrassOffset, SnowGrassContrast}; }
    void OnDisabled() override { climate->grassSnow = {}; }
};
