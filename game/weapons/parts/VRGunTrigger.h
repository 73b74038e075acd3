#pragma once

#include "engine/objects/SceneObject.h"

class VRGunHandler;

/// The trigger that is seen: it gives way to the finger, from the place in which the template puts it.
class VRGunTrigger : public Component {
public:
    static void Describe(ClassOf<VRGunTrigger>& it);

    Ref<VRGunHandler> gunHandler;
    /// From its rest, when it is pulled all the way.
    Vector3 pulledShift, pulledTurn;
    /// It snaps forward at a shot, and waits for the finger to let go.
    bool resetToDefaultOnShoot = false;

private:
    void OnCreated() override;
    void OnFrame() override;

    Vector3 defaultTriggerPosition;
    Quaternion defaultTriggerRotation;
    bool trackTrigger = true;
    float shown = 0;
};
