#pragma once

#include <cstdint>

/// Everything that a player can press or push, by the names that the content uses too.
///
/// Keys of a keyboard are known by their places: Q is the first letter on every keyboard, whatever it types.
/// A game pad counts as two hands that stay where they are: its shoulder buttons are their grips.
// clang-format off
enum class Key : std::uint8_t {
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9, Keypad0,
    Left, Right, Up, Down, Home, End, PageUp, PageDown, Insert, Delete,
    Escape, Tab, Space, Enter, Backspace,
    Minus, Equals, LeftBracket, RightBracket, Backslash, Semicolon, Apostrophe, Comma, Period, Slash,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,

    MouseLeft, MouseRight, MouseMiddle,

    // Lower and upper are the buttons that the thumb reaches: A and B on the right, X and Y on the left.
    LeftTrigger, LeftGrip, LeftLower, LeftUpper, LeftMenu,
    LeftStick, LeftStickTouch, LeftStickLeft, LeftStickRight, LeftStickUp, LeftStickDown,
    RightTrigger, RightGrip, RightLower, RightUpper, RightMenu,
    RightStick, RightStickTouch, RightStickLeft, RightStickRight, RightStickUp, RightStickDown,

    PadLeft, PadRight, PadUp, PadDown,
};
// clang-format on

inline constexpr int KeyCount = int(Key::PadDown) + 1;

enum class Side { Left, Right };

/// The key of that side's hand, given as the left hand's.
constexpr Key KeyOn(Side side, Key left) {
    return side == Side::Left ? left : Key(int(left) + int(Key::RightTrigger) - int(Key::LeftTrigger));
}

constexpr bool IsOnKeyboard(Key key) {
    return key < Key::MouseLeft;
}
