#pragma once

#include "engine/objects/SceneObject.h"

/// One hand of the rig.
class VRInteractor : public Component {
public:
    static void Describe(ClassOf<VRInteractor>&) {}

    /// None while it is empty.
    Ref<Component> heldItem;
};
