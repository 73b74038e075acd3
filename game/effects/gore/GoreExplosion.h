#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/physics/RigidBody.h"
#include "engine/time/Routine.h"

/// Lets a body burst: a blast, organs that fly and later fade, and a splat on the ground.
class GoreExplosion : public Component {
public:
    static void Describe(ClassOf<GoreExplosion>& it);

    bool showIntestines = false, showSplat = true;
    /// Hidden until then; it holds the organs.
    Ref<SceneObject> intestinesA;
    Ref<RigidBody> intestinesARig, intestinesBRig, heart;
    /// The splat, whose up axis points out of the ground.
    Ref<SceneObject> ground;
    Ref<SceneObject> explodeFX;
    /// The whole body; may be none.
    Ref<SceneObject> man;
    /// For a burst that is created where something has died.
    bool diesAtOnce = false;

    /// A second call while it bursts changes nothing.
    void Die();

private:
    void OnCreated() override { explodeFX->SetActive(false); }
    void OnFirstFrame() override;
    Routine Explosion();
    void ThrowOrgans() const;
    void LaySplat() const;
    Routine RemoveDynamicObjects();

    RoutineHandle burst;
};
