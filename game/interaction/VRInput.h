#pragma once

#include "engine/input/Input.h"
#include "engine/objects/Component.h"

/// What the player does with one hand; it belongs on that hand's object. The object's components get the
/// message "InputReceived" with the name of each action, and with "Released" behind it when its button is let
/// go.
class VRInput : public Component {
public:
    static void Describe(ClassOf<VRInput>& it) { it.Field("hand", &VRInput::hand); }

    Side hand = Side::Right;

    /// The stick, or the pad in its place, is pushed in.
    bool PadPressed() const { return input->Get(KeyOn(hand, Key::LeftStick)).isHeld; }

private:
    void OnFrame() override;
};
