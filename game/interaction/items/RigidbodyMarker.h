#pragma once

#include "engine/objects/SceneObject.h"

class RigidBody;

/// Marks an object whose body is frozen. The body is only switched off, so it keeps its settings, and
/// references to it stay good.
class RigidbodyMarker : public Component {
public:
    static void Describe(ClassOf<RigidbodyMarker>&) {}

    static Ref<RigidbodyMarker> ReplaceRigidbodyWithMarker(RigidBody& body);
    /// The body comes back kinematic, and the marker goes.
    Ref<RigidBody> ReplaceMarkerWithRigidbody();
};
