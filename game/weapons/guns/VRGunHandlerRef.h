#pragma once

#include "game/weapons/guns/VRGunHandler.h"

/// Leads from the root of a weapon to its gun.
class VRGunHandlerRef : public Component {
public:
    static void Describe(ClassOf<VRGunHandlerRef>& it) {
        it.Field("gunHandler", &VRGunHandlerRef::gunHandler);
    }

    Ref<VRGunHandler> gunHandler;
};
