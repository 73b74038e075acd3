#pragma once

#include <string_view>

#include "engine/panels/Canvas.h"
#include "engine/panels/Control.h"

/// The control of this name, or with this text on it, that can be seen on a panel of the current game. A
/// longer path tells equal ones apart: "Settings/Sound". Throws when there is none, naming those that there
/// are.
Ref<Control> FindControl(std::string_view name);

/// Where a pointer would meet that control: a point of its canvas, in units from the middle.
struct ControlPlace {
    Ref<Control> control;
    Ref<Canvas> canvas;
    Vector2 point;
};
ControlPlace FindControlPlace(std::string_view name);

/// Points at that control, presses and lets go, as a player does. Throws when something else lies before it.
void Press(std::string_view name);
