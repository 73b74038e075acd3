#include "game/player/calibration/CalibrationWindow.h"

#include "engine/panels/Bar.h"
#include "engine/time/Routine.h"
#include "game/player/ZelvorPlayerController.h"

void CalibrationWindow::Describe(ClassOf<CalibrationWindow>& it) {
    it.Field("bar", &CalibrationWindow::bar);
    it.Field("timer", &CalibrationWindow::timer);
    it.Method("WaitForWindowToOpen", &CalibrationWindow::WaitForWindowToOpen);
}

void CalibrationWindow::WaitForWindowToOpen() {
    StopRoutines();
    object.SetActive(true);
    Start(CountDown());
}

Routine CalibrationWindow::CountDown() {
    constexpr float SecondsToRead = 0.5f;
    // Level with the eyes, or reading it would bend the very head that is measured.
    constexpr Vector3 BeforeEyes{0, 0, 1.5f};
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    for (float seconds = -SecondsToRead; seconds < timer; seconds += FrameTime()) {
        const Transform& eyes = rig->centerEyeAnchor->transform;
        const Quaternion heading = Quaternion::Look(Cross(eyes.Right(), Vector3::Up));
        transform.SetPlace(eyes.Position() + heading * BeforeEyes, heading);
        bar->SetValue(seconds / timer);
        co_await NextFrame();
    }
    rig->CalibrateAvatar();
    object.SetActive(false);
}
