#pragma once

#include "engine/objects/Component.h"

/// A zone in which nothing may be built: a collider on the layer "SpawnBlocked" that covers its ground. It is
/// seen only while a ghost is held into it.
class SpawnBlockedController : public Component {
public:
    static void Describe(ClassOf<SpawnBlockedController>& it);

    /// The one that covers this place on the ground.
    static Ref<SpawnBlockedController> At(Vector3 ground);

    /// What marks it.
    Ref<SceneObject> decal;

    void Hover();
    void UnHover();

private:
    void OnCreated() override { UnHover(); }
};
