/*
 * Turns a release over the control, or a call of Click, into Pressed while it is usable.
 */
#include "engine/panels/Button.h"

void Button::Describe(ClassOf<Button>& it) {
    it.Inherits<Control>();
    it.Event("Pressed", &Button::Pressed);
    it.Method("Click", &Button::Click);
}

void Button::Click() {
    if (IsUsable())
        Pressed.Raise();
}

void Button::Release(Vector2, bool isOver) {
    if (isOver)
        Click();
}
