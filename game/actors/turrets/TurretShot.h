#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"

class ZelvorActor;

/// A shot of a mounted gun, on an object with a `Tracer`. What it will hit is settled as it leaves, so that
/// nothing outruns it; the damage is done as it arrives.
class TurretShot : public Component {
public:
    static void Describe(ClassOf<TurretShot>& it);

    struct Charge {
        /// 0 for a shot that is only seen.
        int damage = 0;
        bool isExplosive = false;
        Ref<SceneObject> shooter, turret;
    };

    // Set by the template.
    /// Templates, for where it meets an actor, and anything else.
    Ref<SceneObject> hitEffect, missEffect;
    float impactForce = 100;
    /// Of an explosive one.
    float blastRadius = 3;

    /// What a shot from this muzzle would hit.
    static std::optional<Hit> FirstMet(Vector3 muzzle, Vector3 way, float range, Ref<ZelvorActor> shooter);
    static void Launch(SceneObject& original, Vector3 from, Quaternion way, float range,
                       const Charge& charge);

private:
    void OnCreated() override;
    void Arrive();

    Charge charge;
    std::optional<Hit> hit;
};
