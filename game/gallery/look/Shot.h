#pragma once

#include "engine/objects/SceneObject.h"

/// What the `Tracer` on its object does where it arrives.
class Shot : public Component {
public:
    static void Describe(ClassOf<Shot>& it);

    /// Sends a copy of a template toward a point. What misses flies on until it meets the ground.
    static void Fire(const SceneObject& kind, Vector3 from, Vector3 at);

    /// To all raiders within so many metres of it.
    float damage = 0;
    float blast = 0;
    // Templates, each of which may be left out: on a raider, anywhere else, and on the ground there.
    Ref<SceneObject> hit, miss, mark;

private:
    void Land();
};
