#pragma once

#include "engine/objects/SceneObject.h"

/// Hides its object the moment it is created.
class DeactivateThisOnAwake : public Component {
public:
    static void Describe(ClassOf<DeactivateThisOnAwake>&) {}

private:
    void OnCreated() override { object.SetActive(false); }
};
