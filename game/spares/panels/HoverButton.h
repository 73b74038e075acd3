#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

/// A button that a fingertip of the player presses by touching the collider beside it, once for each touch.
/// Kept for panels that no pointer reaches.
class HoverButton : public Component {
public:
    static void Describe(ClassOf<HoverButton>& it);

    Event<> ClickEvent;
    bool Pressed = false;

private:
    void OnLateFrame() override;
};
