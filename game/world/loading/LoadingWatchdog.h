#pragma once

#include "engine/objects/Component.h"
#include "engine/time/Routine.h"

/// Sees to it that nobody stays behind the loading screen. It lives with the screen, so no failing scene can
/// take it along. A player who has arrived somewhere is let in; any other is brought to the main menu.
/// So is, at once, any guest who presses the menu button six times in a row, and who was left behind without
/// a body: whoever leads a room can hold the screen up, and lead to places without another way out.
class LoadingWatchdog : public Component {
public:
    static void Describe(ClassOf<LoadingWatchdog>&) {}

    /// Seconds that the screen stays at the most, however often it is shown meanwhile.
    static constexpr float LongestWait = 100;

private:
    void OnCreated() override;
    void OnFrame() override;

    void Watch();
    void Rest() { watching.Stop(); }
    Routine CheckHideLoadingScreen();

    RoutineHandle watching;
    double deadline = 0;
    /// When the menu button was pressed last, and how often in a row.
    double pressedAt = 0;
    int timesPressed = 0;
};
