#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/scenery/Lens.h"

/// The window shows what the first one that is on sees.
class Camera : public Component, public Lens {
public:
    static void Describe(ClassOf<Camera>& it) {
        it.Field("fieldOfView", &Camera::fieldOfView);
        it.Field("nearest", &Camera::nearest);
        it.Field("farthest", &Camera::farthest);
    }
};
