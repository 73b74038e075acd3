#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// Shows a keyboard for as long as a player with tracked hands edits a text. It comes below the field, as
/// seen from its object, the head, or above it where something would hide it there, and stays there. Field
/// and keys are in view together. A field with keys beside it needs none.
class KeyboardCaller : public Component {
public:
    static void Describe(ClassOf<KeyboardCaller>& it) {
        it.Field("keyboard", &KeyboardCaller::keyboard);
        it.Field("hidingLayers", &KeyboardCaller::hidingLayers);
    }

    /// A template with a canvas.
    Ref<SceneObject> keyboard;
    /// Of what can hide it.
    std::vector<std::string> hidingLayers;

private:
    void OnFrame() override;
    void OnDisabled() override;

    bool IsHidden(Quaternion way, float distance) const;

    Ref<SceneObject> shown;
};
