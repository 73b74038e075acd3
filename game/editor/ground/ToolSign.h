#pragma once

#include "engine/objects/SceneObject.h"

/// Tells a maker with a headset what the trigger of the multitool does, right beside it. At a flat screen
/// `EditorKeyHints` do that.
class ToolSign : public Component {
public:
    static void Describe(ClassOf<ToolSign>& it);

    /// Holds a text; set by the scene.
    Ref<SceneObject> sign;

private:
    void OnLateFrame() override;
};
