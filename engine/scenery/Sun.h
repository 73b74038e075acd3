#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/scenery/Lights.h"

/// The first one that is on lights the scene.
class Sun : public Component, public SunLight {
public:
    static void Describe(ClassOf<Sun>& it) {
        it.Field("colour", &Sun::colour);
        it.Field("strength", &Sun::strength);
        it.Field("shadows", &Sun::shadows);
    }
};
