/*
 * Runs a height measurement as one routine: it gives the instructions, counts down, has the rig
 * calibrate, tells the result if asked to, and hides the window. The rig measures a moment after
 * it is told to, and the lift comes back through the shared settings, from which the closing words
 * are made.
 */
#include "game/player/calibration/CalibrationWindow.h"

#include <algorithm>
#include <cmath>

#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/time/Routine.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"

void CalibrationWindow::Describe(ClassOf<CalibrationWindow>& it) {
    it.Field("bar", &CalibrationWindow::bar);
    it.Field("title", &CalibrationWindow::title);
    it.Field("words", &CalibrationWindow::words);
    it.Field("timer", &CalibrationWindow::timer);
    it.Method("WaitForWindowToOpen", &CalibrationWindow::WaitForWindowToOpen);
}

void CalibrationWindow::Open(bool tellsOutcome) {
    // Whoever asks again begins anew; two routines would move the same bar and each would
    // calibrate.
    StopRoutines();
    object.SetActive(true);
    Start(Measure(tellsOutcome));
}

Routine CalibrationWindow::Measure(bool tellsOutcome) {
    // The clock goes on while a match is paused, as it is behind the settings. One long frame is no time to
    // read or to stand up in.
    const auto frameTime = [] {
        return std::min(Game::Current()->clock.RealFrameTime(), Clock::LongestFrame);
    };
    // SecondsToMeasure must outlast the 0.1 seconds that AvatarCalibration waits before it
    // measures, or the outcome would tell the former lift.
    constexpr float SecondsToRead = 0.5f, SecondsToMeasure = 0.2f, SecondsToReadOutcome = 5;
    title->SetText(LocalizationManager::GetText("CalibrationTitle"));
    words->SetText(LocalizationManager::GetText("CalibrationHint"));
    bar->object.SetActive(true);
    for (float seconds = -SecondsToRead; seconds < timer; seconds += frameTime()) {
        StayBeforeEyes();
        bar->SetValue(seconds / timer);
        co_await NextFrame();
    }
    ZelvorPlayerController::instance->CalibrateAvatar();
    co_await RealSeconds(SecondsToMeasure);
    title->SetText(LocalizationManager::GetText("CalibrationDone"));
    words->SetText(Outcome());
    bar->object.SetActive(false);
    // Unless the outcome is wanted this ends at once, and the window is hidden before a frame can
    // show the new words.
    for (float seconds = 0; tellsOutcome && seconds < SecondsToReadOutcome; seconds += frameTime()) {
        StayBeforeEyes();
        co_await NextFrame();
    }
    object.SetActive(false);
}

void CalibrationWindow::StayBeforeEyes() {
    constexpr Vector3 BeforeEyes{0, 0, 1.5f};
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    // Taken from the right-hand axis, which still gives a level heading when the player looks
    // straight up or down.
    const Quaternion heading = Quaternion::Look(Cross(eyes.Right(), Vector3::Up));
    transform.SetPlace(eyes.Position() + heading * BeforeEyes, heading);
}

std::string CalibrationWindow::Outcome() {
    // Few who stand are so much smaller than the avatar, and few who sit are taller.
    constexpr float Seated = 0.35f;
    const float lift = AppSettings::instance->playerOffset;
    // A lift of 0.3 is told as standing, one of 0.4 as 40 cm. A lowered view has a negative lift
    // and gets the words for standing too.
    return lift < Seated ? LocalizationManager::GetText("CalibrationStanding")
                         : Filled("CalibrationSeated", std::to_string(std::lround(lift * 100)));
}
