#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps its eyes on something that moves.
class Lookout : public Component {
public:
    static void Describe(ClassOf<Lookout>& it);

    Ref<SceneObject> target;
    /// Degrees a second.
    float turningSpeed = 60;

private:
    void OnFrame() override;
};
