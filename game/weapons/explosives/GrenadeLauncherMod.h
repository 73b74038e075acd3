#pragma once

#include "engine/objects/SceneObject.h"

class VRGunHandler;

/// Makes the `VRGrenade` beside it a rocket: it is live from the start, and every peer flies it straight
/// ahead. One that meets nothing bursts after a while.
class GrenadeLauncherMod : public Component {
public:
    static void Describe(ClassOf<GrenadeLauncherMod>& it);

    float initialVelocity = 20;
    float fuseTime = 6;
    /// The template of its trail, which stays behind until its last particle has gone.
    Ref<SceneObject> smoke;

    /// On the shooter's peer: it hits as hard as the gun says, in the name of who fired that.
    void LaunchedBy(Ref<VRGunHandler> gun);

private:
    void OnCreated() override;
    void OnLateFrame() override;
    void OnDisabled() override;

    Ref<SceneObject> trail;
};
