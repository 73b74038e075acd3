#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Bar;
class Text;

/// Asks the player to hold its head as it means to play, counts down and calibrates. It is hidden otherwise.
class CalibrationWindow : public Component {
public:
    static void Describe(ClassOf<CalibrationWindow>& it);

    Ref<Bar> bar;
    Ref<Text> title, words;
    /// In seconds.
    float timer = 1.9f;

    /// Comes before the player's eyes, and begins.
    void WaitForWindowToOpen() { Open(false); }
    /// The same, for who has asked for it and wants to know what has changed.
    void MeasureAndTell() { Open(true); }

private:
    void Open(bool tellsOutcome);
    Routine Measure(bool tellsOutcome);
    /// Level with the eyes, or reading it would bend the very head that is measured.
    void StayBeforeEyes();
    /// What was done to the player's view.
    static std::string Outcome();
};
