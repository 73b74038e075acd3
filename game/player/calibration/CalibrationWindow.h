#pragma once

#include "engine/objects/SceneObject.h"

class Bar;

/// Asks the player to hold its head as it means to play, counts down, and calibrates. It is hidden otherwise.
class CalibrationWindow : public Component {
public:
    static void Describe(ClassOf<CalibrationWindow>& it);

    Ref<Bar> bar;
    /// In seconds.
    float timer = 1.9f;

    /// Comes before the player's eyes, and begins.
    void WaitForWindowToOpen();

private:
    Routine CountDown();
};
