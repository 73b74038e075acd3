#pragma once

#include "engine/objects/SceneObject.h"

/// Marks a thing of a map, so that a volume which touches any of its colliders takes all of it.
class OcclusionActorManager : public Component {
public:
    static void Describe(ClassOf<OcclusionActorManager>&) {}
};
