#pragma once

#include <vector>

#include "game/weapons/effects/Exposure.h"

class VRGunHandler;

/// Makes the particles beside it a player's flame. On every peer they set fire to what they reach; on the
/// peer that owns the weapon they hurt it.
class FlamethrowerDamager : public Component {
public:
    static void Describe(ClassOf<FlamethrowerDamager>& it);

    /// For each 1/90 s in the flame.
    int damage = 10;
    /// So many fires one burst leaves on the scenery at most.
    int maxBurn = 5;
    /// Templates with a `FireBurn`: for actors, and for the scenery.
    Ref<SceneObject> burnPrefab, groundBurnPrefab;

    void BeginBurst();

private:
    void OnCreated() override;
    void OnFrame() override;

    void Reach(SceneObject& other, Vector3 point);
    void LightScenery(Vector3 point);
    void Hurt(ZelvorActor& victim, int ticks);

    Ref<VRGunHandler> gun;
    Exposure exposure;
    /// Where this burst has left fires.
    std::vector<Vector3> fires;
};
