#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Keyboard;
class TextField;

/// Keys with a line of their own, on an object that is there only while that line is being written. Pressing
/// anything else, or Escape, puts it away without a result.
class PanelKeyboard : public Component {
public:
    static void Describe(ClassOf<PanelKeyboard>& it);

    Ref<Keyboard> KeyContainer;
    Ref<TextField> input;

    bool KeyboardVisible() const { return object.IsActiveSelf(); }
    void HideKeyboard();

    // As its keys do; nothing happens while it is hidden.
    void ClickKey(const std::string& character);
    void Backspace() { ClickKey("erase"); }
    void Enter() { ClickKey("enter"); }
    void ToggleShift() { ClickKey("shift"); }
    /// For a key with a whole word on it.
    void Domain(const std::string& text);

protected:
    void Open(const std::string& text);
    virtual void OnEntered(const std::string& text) = 0;

private:
    void OnCreated() override;
    void Finish();
};
