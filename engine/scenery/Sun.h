#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/scenery/Lights.h"

/// Up to two light a scene: one that may throw shadows, and a second whose light is soft and throws none.
class Sun : public Component, public SunLight {
public:
    static void Describe(ClassOf<Sun>& it) {
        it.Field("colour", &Sun::colour);
        it.Field("strength", &Sun::strength);
        it.Field("shadows", &Sun::shadows);
        it.Field("size", &Sun::size);
    }
};
