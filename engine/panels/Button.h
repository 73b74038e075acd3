#pragma once

#include "engine/panels/Control.h"

/// Raises its event when a pointer is pressed and let go on it.
class Button : public Control {
public:
    static void Describe(ClassOf<Button>& it);

    Event<> Pressed;

    /// As if the player had pressed it: nothing happens while it can't be used.
    void Click();

    void Release(Vector2 point, bool isOver) override;
};
