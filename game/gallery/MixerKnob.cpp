/*
 * Changes one value of the mixer while enabled and puts back the one it found.
 */
#include "game/gallery/MixerKnob.h"

#include "engine/sound/Decibels.h"
#include "engine/sound/Sounds.h"

void MixerKnob::Describe(ClassOf<MixerKnob>& it) {
    it.Field("parameter", &MixerKnob::parameter);
    it.Method("SetShare", &MixerKnob::SetShare);
    it.Method("SetMuffled", &MixerKnob::SetMuffled);
}

void MixerKnob::SetShare(float share) {
    // A share of 1 adds 0 decibels and so gives the volume that was found.
    sounds->mixer.Set(parameter, found + DecibelsOf(share));
}

void MixerKnob::SetMuffled(bool isMuffled) {
    constexpr float muffledHertz = 500;
    sounds->mixer.Set(parameter, isMuffled ? muffledHertz : found);
}

void MixerKnob::OnEnabled() {
    // The parameter must be one the mixer knows, since its value is taken unchecked.
    found = sounds->mixer.Get(parameter).value();
}

void MixerKnob::OnDisabled() {
    sounds->mixer.Set(parameter, found);
}
