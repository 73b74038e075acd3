#pragma once

#include "engine/input/Input.h"
#include "engine/objects/Component.h"

/// What the player does with one hand; it belongs on that hand's object.
class VRInput : public Component {
public:
    static void Describe(ClassOf<VRInput>& it) { it.Field("hand", &VRInput::hand); }

    Side hand = Side::Right;

    /// The stick, or the pad in its place, is pushed in.
    bool PadPressed() const { return input->Get(KeyOn(hand, Key::LeftStick)).isHeld; }
};
