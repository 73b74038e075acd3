#pragma once

#include "engine/objects/SceneObject.h"

/// Something that is pressed with the body, at its object's place.
class PhysicalControl : public Component {
public:
    static void Describe(ClassOf<PhysicalControl>& it) {
        it.Field("keyLeeway", &PhysicalControl::keyLeeway);
        it.Field("keyReach", &PhysicalControl::keyReach);
        it.Method("Click", &PhysicalControl::Click);
    }

    /// So far beside it, in metres, a key still presses it. One that stands alone can have more.
    float keyLeeway = 0.2f;
    /// From so far, in metres along the ground, a key still presses it. One that is seen from afar can have
    /// more, so that whoever walks up to it learns of the key in time.
    float keyReach = 2;

    /// Presses it all the way, for players whose hands are keys.
    virtual void Click() = 0;
};
