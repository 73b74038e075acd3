/*
 * A single delayed call, set up on the first frame, raises `Due`.
 */
#include "game/gallery/bodies/Countdown.h"

void Countdown::Describe(ClassOf<Countdown>& it) {
    it.Field("seconds", &Countdown::seconds);
    it.Event("Due", &Countdown::Due);
}

void Countdown::Give() {
    Due.Raise();
}
