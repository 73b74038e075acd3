#pragma once

#include "engine/objects/SceneObject.h"

/// Tells a maker with a headset, above the hand that holds the menu, how to begin. It is gone as soon as the
/// menu was open. At a flat screen `EditorKeyHints` do that.
class HandMenuHint : public Component {
public:
    static void Describe(ClassOf<HandMenuHint>& it);

    // ---- Set by the scene
    Ref<SceneObject> sign;

private:
    void OnLateFrame() override;

    bool wasOpen = false;
};
