/*
 * Lists the fields of particle effects and their bursts under the names that content uses, such as
 * "rate" or "bursts" in a scene's JSON. The strings are therefore part of the file format:
 * renaming a member is harmless, renaming its string breaks scenes that use it.
 */
#include "engine/effects/ParticleSettings.h"

// Describes one element of the `bursts` list, as in {"count": 4, "time": 1}; what is left out
// keeps its default, here time 0 and count 1.
void Burst::Describe(ClassOf<Burst>& it) {
    it.Field("time", &Burst::time);
    it.Field("count", &Burst::count);
}

void ParticleSettings::Describe(ClassOf<ParticleSettings>& it) {
    // Brings in picture, colour, covers and glow, which content writes beside the fields below and
    // not in a group of their own.
    it.Inherits<EffectLook>();
    it.Field("duration", &ParticleSettings::duration);
    it.Field("loops", &ParticleSettings::loops);
    it.Field("rate", &ParticleSettings::rate);
    it.Field("ratePerMetre", &ParticleSettings::ratePerMetre);
    it.Field("bursts", &ParticleSettings::bursts);
    it.Field("most", &ParticleSettings::most);
    it.Field("startsFull", &ParticleSettings::startsFull);
    it.Field("source", &ParticleSettings::source);
    it.Field("extent", &ParticleSettings::extent);
    it.Field("angle", &ParticleSettings::angle);
    it.Field("speed", &ParticleSettings::speed);
    it.Field("lifetime", &ParticleSettings::lifetime);
    it.Field("size", &ParticleSettings::size);
    it.Field("roll", &ParticleSettings::roll);
    it.Field("spin", &ParticleSettings::spin);
    it.Field("space", &ParticleSettings::space);
    it.Field("gravity", &ParticleSettings::gravity);
    it.Field("drag", &ParticleSettings::drag);
    it.Field("wind", &ParticleSettings::wind);
    it.Field("swirl", &ParticleSettings::swirl);
    it.Field("meets", &ParticleSettings::meets);
    it.Field("diesOnContact", &ParticleSettings::diesOnContact);
    it.Field("bounce", &ParticleSettings::bounce);
    it.Field("sizeOverLife", &ParticleSettings::sizeOverLife);
    it.Field("glowOverLife", &ParticleSettings::glowOverLife);
    it.Field("colourOverLife", &ParticleSettings::colourOverLife);
    it.Field("facing", &ParticleSettings::facing);
    it.Field("stretch", &ParticleSettings::stretch);
    it.Field("softFloor", &ParticleSettings::softFloor);
    it.Field("clearOfEyes", &ParticleSettings::clearOfEyes);
}
