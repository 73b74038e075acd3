#include "game/command_ui/pointer/EdgePush.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/panels/Panels.h"

Vector2 EdgePush::Read() {
    constexpr float Rim = 2;
    const Vector2 window = Panels::Current().window, mouse = input->mouse.place;
    const auto side = [](float place, float size) {
        return place >= size - 1 - Rim ? 1.0f : place <= Rim ? -1.0f : 0.0f;
    };
    const Vector2 push{side(mouse.x, window.x), side(mouse.y, window.y)};
    // The mouse gets its place back in the frame after it is let go.
    const bool isInWindow = input->cursor == Input::Cursor::InWindow;
    if (std::exchange(wasInWindow, isInWindow) && push == Vector2{})
        hasLeftEdge = true;
    return isInWindow && hasLeftEdge ? push : Vector2{};
}
