#pragma once

#include "engine/objects/SceneObject.h"

/// What is seen of a character: its body, and the name plate that turns to whoever looks.
class VisualStatus : public Component {
public:
    static void Describe(ClassOf<VisualStatus>& it);

    // Set by the template.
    Ref<SceneObject> uiRoot;
    /// What the plate floats above.
    Ref<SceneObject> head;
    /// A bot has a plate also for the player who moves it.
    bool isBot = false;

    /// Set by whoever loads the body.
    Ref<SceneObject> avatar;
    bool ShowingUI = false;

private:
    void OnLateFrame() override;
};
