#pragma once

#include "engine/objects/Event.h"
#include "engine/panels/Pointer.h"
#include "engine/panels/TextField.h"

/// The keyboard's way to panels. What is typed goes to the text field that is being edited; other keys go
/// from control to control, change what is chosen there, and press it.
class Typing {
public:
    static Typing& Current();

    void Type(std::string_view text);
    /// False when no panel has a use for the key.
    bool Press(PanelKey key);
    /// Escape was pressed, and neither a field, a control nor a dialog had a use for it.
    Event<> Escaped;

    /// None ends the editing.
    void Edit(const Ref<TextField>& field);
    Ref<TextField> Field() const { return field; }

    // For pointers.
    /// One was pressed on something; editing ends unless that is the field.
    void Leave(const Ref<Control>& pressed);
    /// Another one shows the way now.
    void Yield(const Pointer& other);

private:
    bool AnswerSafely();
    bool MoveOn(PanelKey key);

    Ref<TextField> field;
    Pointer pointer;
};
