#pragma once

#include "engine/objects/SceneObject.h"

/// Shows a keyboard for as long as a player with tracked hands edits a text. It comes below the field's
/// panel, as seen from its object, the head, and stays there. A field with keys beside it needs none.
class KeyboardCaller : public Component {
public:
    static void Describe(ClassOf<KeyboardCaller>& it) { it.Field("keyboard", &KeyboardCaller::keyboard); }

    /// A template with a canvas.
    Ref<SceneObject> keyboard;

private:
    void OnFrame() override;
    void OnDisabled() override;

    Ref<SceneObject> shown;
};
