/*
 * Lights a rocket's jets, holds it on the pad for a moment, then lifts it out of sight and
 * switches it off.
 */
#include "game/match/modes/objects/LiftOff.h"

#include "game/match/modes/GameControllerProtect.h"

void LiftOff::Describe(ClassOf<LiftOff>& it) {
    it.Inherits<VictorySight>();
    it.Field("jets", &LiftOff::jets);
}

float LiftOff::SecondsToSee() const {
    return MatchMode::Played<GameControllerProtect>() ? 9 : 0;
}

Routine LiftOff::Show() {
    constexpr float SecondsOnThePad = 1.5f, Acceleration = 7, OutOfSight = 2000;
    const Vector3 pad = transform.LocalPosition();
    jets->SetActive(true);
    co_await Seconds(SecondsOnThePad);
    for (float seconds = 0, height = 0; height < OutOfSight; seconds += FrameTime()) {
        // Worked out from the whole time, not added up, so the frame rate does not matter; 2000
        // metres take about 24 seconds.
        height = Acceleration * seconds * seconds / 2;
        transform.SetLocalPosition(pad + Vector3::Up * height);
        co_await NextFrame();
    }
    object.SetActive(false);
}
