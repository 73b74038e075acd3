/*
 * Each time it is enabled, picks one of `clips` by dice and plays it on `audioSource`, which must
 * be set by then.
 */
#include "game/spares/scenery/RandomClipPlayer.h"

#include "game/foundation/utilities/Dice.h"

void RandomClipPlayer::Describe(ClassOf<RandomClipPlayer>& it) {
    it.Field("audioSource", &RandomClipPlayer::audioSource);
    it.Field("clips", &RandomClipPlayer::clips);
}

void RandomClipPlayer::OnEnabled() {
    audioSource->Play(dice->Pick(clips));
}
