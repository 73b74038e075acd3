#pragma once

#include "engine/objects/SceneObject.h"

/// Hides what floats while the player's eyes are within it, as when somebody falls beside it: its inside
/// would fill the picture.
class ClearOfEyes : public Component {
public:
    static void Describe(ClassOf<ClearOfEyes>& it) { it.Field("radius", &ClearOfEyes::radius); }

    /// In metres around its origin.
    float radius = 0.6f;

private:
    void OnCreated() override { size = transform.LocalScale(); }
    void OnLateFrame() override;

    Vector3 size;
};
