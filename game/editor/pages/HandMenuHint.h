#pragma once

#include "engine/objects/SceneObject.h"

/// Tells a maker with a headset how to begin, at the edge of the table, where everybody looks first. It is
/// gone as soon as the menu was open. At a flat screen `EditorKeyHints` do that.
class HandMenuHint : public Component {
public:
    static void Describe(ClassOf<HandMenuHint>& it);

    // ---- Set by the scene
    Ref<SceneObject> sign;

private:
    void OnLateFrame() override;

    bool wasOpen = false;
};
