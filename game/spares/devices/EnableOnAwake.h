#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Shows objects as soon as it is there. Kept for scenes whose makers hide things while they work.
class EnableOnAwake : public Component {
public:
    static void Describe(ClassOf<EnableOnAwake>& it);

    std::vector<Ref<SceneObject>> gameObjects;

private:
    void OnCreated() override;
};
