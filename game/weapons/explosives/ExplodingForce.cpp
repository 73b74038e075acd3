/*
 * Gives each listed part one push away from a common centre on its first frame.
 */
#include "game/weapons/explosives/ExplodingForce.h"

#include "engine/physics/RigidBody.h"

void ExplodingForce::Describe(ClassOf<ExplodingForce>& it) {
    it.Field("force", &ExplodingForce::force);
    it.Field("hitDirection", &ExplodingForce::hitDirection);
    it.Field("parts", &ExplodingForce::parts);
}

void ExplodingForce::OnFirstFrame() {
    constexpr float Radius = 300;
    // An empty list does nothing, but each entry needs a RigidBody, and hitDirection must be set
    // once there are parts.
    for (const Ref<SceneObject>& part : parts)
        part->Get<RigidBody>()->AddExplosion(force, hitDirection->transform.Position(), Radius);
}
