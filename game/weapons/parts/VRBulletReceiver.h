/*
 * Tests whether a cartridge is strictly nearer than `reach` to this object, between the two
 * positions in world space. It holds no state and loads nothing itself.
 */
#pragma once

#include "game/weapons/guns/VRGunHandler.h"

/// Where loose cartridges go into a gun.
class VRBulletReceiver : public Component {
public:
    static void Describe(ClassOf<VRBulletReceiver>& it) {
        it.Field("gunHandler", &VRBulletReceiver::gunHandler);
        it.Field("reach", &VRBulletReceiver::reach);
    }

    Ref<VRGunHandler> gunHandler;
    float reach = 0.06f;

    bool IsReachedBy(const SceneObject& cartridge) const {
        return Distance(cartridge.transform.Position(), transform.Position()) < reach;
    }
};
