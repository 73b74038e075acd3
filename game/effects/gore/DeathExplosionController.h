#pragma once

#include "engine/objects/SceneObject.h"

/// Each time it is switched on, adds to a death as many parts as the frame rate bears. Those that would fly
/// into the face of a player who stands near are left out.
class DeathExplosionController : public Component {
public:
    static void Describe(ClassOf<DeathExplosionController>& it);

    /// Once on, they stay so.
    bool BloodDropsOn = false, Flesh_Drops_AOn = false, Flesh_Drops_BOn = false, Blood_Spatter_AOn = false,
         Blood_Spatter_BOn = false, Gibs_AOn = false, GroundTransformOn = false;
    Ref<SceneObject> BloodDrops, Flesh_Drops_A, Flesh_Drops_B, Blood_Spatter_A, Blood_Spatter_B, Gibs_A,
        GroundTransform;

private:
    void OnEnabled() override;
    void LayOnGround();
};
