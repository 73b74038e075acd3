#pragma once

#include <string>

#include "engine/input/Key.h"

/// Which control does what on the gear in use: hints write its name, and lessons light it. In a headset the
/// hands' own tables of actions decide, so that no hint can promise a button that the controller lacks.
namespace Controls {

enum class Deed {
    /// What needs no button, such as a thrust.
    None,
    Fire,
    Grip,
    Walk,
    Turn,
    HandMenu,
    Fly,
    Reload,
    Weapons,
    Map,
    GamePage,
    /// What the free hand does at a weapon: it pulls a slide or a string.
    FreeHand,
    /// The same, at the slide for how far away the gravity gun holds things.
    Distance,
    Scope,
    /// With a blade.
    Lunge,
    // These have keys, and no control of their own in a headset.
    Run,
    Jump,
    Pulse,
    ViewFromAbove,
    /// Turns a building.
    Adjust,
    Order,
    FireLeft,
    Drive,
    Steer,
    Rise,
    Sink
};

struct Control {
    /// `Key` is one of the keyboard or the mouse, all others are parts of a headset's controller. A pad is
    /// pressed at its top, at its bottom or in the middle.
    enum class Part {
        None,
        Key,
        Trigger,
        Grip,
        Stick,
        Lower,
        Upper,
        Menu,
        Pad,
        PadTop,
        PadBottom,
        PadMiddle
    };

    /// None where that can't be done, or has no control of its own.
    Part part = Part::None;
    /// Of a headset's controller.
    Side hand = Side::Right;
    /// What stands on it, such as "A" or "Esc", or else a sign of its shape.
    std::string name = {}, icon = {};
    /// The other hand has one of the same name.
    bool isPaired = false;

    explicit operator bool() const { return part != Part::None; }
};

/// By the present settings, for the player of this game.
Control For(Deed deed);

}  // namespace Controls
