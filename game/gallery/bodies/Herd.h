#pragma once

#include "engine/objects/SceneObject.h"

/// Sets up rows of creatures, each of which goes a way from its own place and back.
class Herd : public Component {
public:
    static void Describe(ClassOf<Herd>& it);

    /// A template with `Rounds`.
    Ref<SceneObject> creature;
    int rows = 10;
    int columns = 10;
    float gap = 1.2f;
    /// In the space of this object.
    Vector3 way;

private:
    void OnFirstFrame() override;
};
