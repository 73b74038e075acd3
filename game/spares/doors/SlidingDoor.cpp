/*
 * Moves a leaf by a countdown: while time is left it goes towards open, and afterwards back to
 * closed. OpenDoor only sets the countdown, and OnFrame does the moving.
 */
#include "game/spares/doors/SlidingDoor.h"

#include <utility>

#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/sound/SoundSource.h"

void SlidingDoor::Describe(ClassOf<SlidingDoor>& it) {
    it.Field("way", &SlidingDoor::way);
    it.Field("seconds", &SlidingDoor::seconds);
    it.Field("staysOpen", &SlidingDoor::staysOpen);
    it.Field("opening", &SlidingDoor::opening);
    it.Field("closing", &SlidingDoor::closing);
    it.Method("OpenDoor", &SlidingDoor::OpenDoor);
}

// By default this sets 0.6 + 2 = 2.6 seconds. A call during the countdown restarts it without the
// sound.
void SlidingDoor::OpenDoor() {
    if (std::exchange(left, seconds + staysOpen) <= 0)
        Play(opening);
}

void SlidingDoor::OnFrame() {
    // The first test fails once the time has run out, so the closing sound plays once.
    if (left > 0 && (left -= FrameTime()) <= 0)
        Play(closing);
    const float now = Clamp01(openness + (left > 0 ? 1 : -1) * FrameTime() / seconds);
    if (std::exchange(openness, now) != now)
        transform.SetLocalPosition(closed + way * Eased(Ease::Smooth, openness));
}

void SlidingDoor::Play(const Sound& sound) const {
    if (const Ref<SoundSource> source = object.Get<SoundSource>(); source && !sound.IsNone())
        source->Play(sound);
}
