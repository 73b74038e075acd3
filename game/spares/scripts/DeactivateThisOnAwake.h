#pragma once

#include "engine/objects/SceneObject.h"

/// Hides its object the moment it is created. Kept for things that a scene shows later.
class DeactivateThisOnAwake : public Component {
public:
    static void Describe(ClassOf<DeactivateThisOnAwake>&) {}

private:
    void OnCreated() override { object.SetActive(false); }
};
