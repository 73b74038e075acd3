#include "game/match/modes/objects/LiftOff.h"

#include "game/match/GameControllerBase.h"

void LiftOff::Describe(ClassOf<LiftOff>& it) {
    it.Field("jets", &LiftOff::jets);
}

void LiftOff::OnFirstFrame() {
    if (const Ref<GameControllerBase> hub = GameControllerBase::instance)
        hub->GameEnded.Add(*this, [this] {
            if (GameControllerBase::instance->LastGameWon)
                Start(Rise());
        });
}

Routine LiftOff::Rise() {
    constexpr float SecondsOnThePad = 1.5f, Acceleration = 7, OutOfSight = 2000;
    const Vector3 pad = transform.LocalPosition();
    jets->SetActive(true);
    co_await Seconds(SecondsOnThePad);
    for (float seconds = 0, height = 0; height < OutOfSight; seconds += FrameTime()) {
        height = Acceleration * seconds * seconds / 2;
        transform.SetLocalPosition(pad + Vector3::Up * height);
        co_await NextFrame();
    }
    object.SetActive(false);
}
