#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Throws parts apart as soon as it is there.
class ExplodingForce : public Component {
public:
    static void Describe(ClassOf<ExplodingForce>& it);

    /// In newtons, for one physics step.
    float force = 500;
    /// They fly away from this.
    Ref<SceneObject> hitDirection;
    /// Each has a body.
    std::vector<Ref<SceneObject>> parts;

private:
    void OnFirstFrame() override;
};
