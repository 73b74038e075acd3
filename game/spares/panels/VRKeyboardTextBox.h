#pragma once

#include "game/spares/panels/KeyboardInput.h"

class Text;

/// While it is on, writes what a `KeyboardInput` gets into a text. Kept for keys that stand in a level.
class VRKeyboardTextBox : public Component {
public:
    static void Describe(ClassOf<VRKeyboardTextBox>& it);

    Ref<KeyboardInput> input;
    /// When none is given, that on its object.
    Ref<Text> textBox;
    Event<> enterPressedEvent;

private:
    void OnEnabled() override;
    void OnDisabled() override;

    void KeyInputPressed(std::string data);
    void BackspacePressed();
    void EnterPressed() { enterPressedEvent.Raise(); }
};
