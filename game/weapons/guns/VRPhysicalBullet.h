#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"

/// A bullet from a pool that takes its time: it flies along its forward axis from when it is switched on.
/// What it hurts, it announces on `VREvent` as "ApplyDamage", with itself and the object. Kept for guns whose
/// shots one can see coming; those of the game hit at once.
class VRPhysicalBullet : public Component {
public:
    static void Describe(ClassOf<VRPhysicalBullet>& it);

    float speed = 100;
    // Seconds until it goes back to its pool.
    float maxLifeTime = 3, timeToResetAfterHit = 1;

    // ---- Set by whoever fires it
    /// With 0 it is only seen, as on the peers that replay a shot.
    int damage = 16;
    float bulletForce = 100;
    LayerMask layerMask = LayersForRays;
    Ref<SceneObject> bulletDecalPrefab;
    Ref<SceneObject> weapon, instigator;

protected:
    virtual void ApplyDamage(const Hit& hit);

private:
    void OnEnabled() override;
    void OnFrame() override;

    void DrawLine(Vector3 from, Vector3 to) const;

    bool isFlying = false;
    float timeLeft = 0;
};
