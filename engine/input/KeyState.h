#pragma once

/// What a key, or an action that keys do, is like in this frame.
struct KeyState {
    /// How far it is pushed: 0 to 1 for keys, -1 to 1 for actions.
    float value = 0;
    /// Pushed at least half way.
    bool isHeld = false;
    // In this frame. A quick tap is both.
    bool wentDown = false;
    bool wentUp = false;

    void Set(float to);
    void BeginFrame() { wentDown = wentUp = false; }
};
