/*
 * Plays the sound that a feedback names, if any.
 */
#include "engine/pointing/Feedback.h"

#include "engine/sound/Sounds.h"

void Hear(const Theme::Feedback& feedback) {
    if (!feedback.sound.empty())
        sounds->PlayInHead({feedback.sound}, "Interface");
}
