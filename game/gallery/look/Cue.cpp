/*
 * Draws a new wait from `every` before each pull of the trigger, so the first pull doesn't come at
 * once either.
 */
#include "game/gallery/look/Cue.h"

#include "engine/animation/Animator.h"
#include "game/gallery/look/ShowDice.h"

void Cue::Describe(ClassOf<Cue>& it) {
    it.Field("trigger", &Cue::trigger);
    it.Field("every", &Cue::every);
}

Routine Cue::Prompt() {
    for (;;) {
        co_await Seconds(every.Draw(*showDice));
        object.Get<Animator>()->Trigger(trigger);
    }
}
