#include "game/menu/campaign/VoiceGlow.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/scenery/Model.h"
#include "engine/sound/SoundSource.h"

void VoiceGlow::Show(Model& body, const SoundSource& voice, const std::vector<Colour>& colours) {
    // The mean height of a voice's wave at which the glow is full.
    constexpr float FullVoice = 0.12f;
    // It swells with phrases. To follow each of some five syllables a second would be to flicker.
    constexpr float SecondsToFollow = 0.5f;

    const Clock& clock = Game::Current()->clock;
    loudness += (voice.Loudness() - loudness) * (1 - std::exp(-clock.RealFrameTime() / SecondsToFollow));
    const float heard = std::min(1.0f, loudness / FullVoice);
    const float breath = 0.15f + 0.15f * static_cast<float>(std::sin(clock.RealNow()));
    const float share = std::max(heard, breath);
    const Colour silent = colours.at(0), loud = colours.at(1);
    body.SetColour("colour", {std::lerp(silent.r, loud.r, share), std::lerp(silent.g, loud.g, share),
                              std::lerp(silent.b, loud.b, share), std::lerp(silent.a, loud.a, share)});
}
