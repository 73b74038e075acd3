#pragma once

#include "engine/objects/SceneObject.h"

/// Tells giants how to move, and how to get down again. Sticks and jet pack rest meanwhile.
class GiantHint : public Component {
public:
    static void Describe(ClassOf<GiantHint>& it) { it.Field("line", &GiantHint::line); }

    Ref<SceneObject> line;

private:
    void OnLateFrame() override;
};
