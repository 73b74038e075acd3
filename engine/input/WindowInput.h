#pragma once

#include <memory>

#include "engine/input/Input.h"

class GameWindow;

/// Keyboard and mouse, while the window has them.
class WindowInput : public InputSource {
public:
    explicit WindowInput(std::shared_ptr<GameWindow> window);

    void Read(Input& input) override;

private:
    void ChangeCursor(Input& input);

    std::shared_ptr<GameWindow> window;
    bool hadFocus = false;
    bool knowsLayout = false;
    /// The key that was pressed last does something with Control, and types nothing.
    bool isShortcut = false;
    Input::Cursor cursor = Input::Cursor::Free;
    /// Where in the window it comes back.
    Vector2 boundAt;
    /// For so long, motions only tell where it is.
    int readsToSettle = 0;
};
