#include "game/menu/campaign/VoiceGlow.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/Game.h"
#include "engine/scenery/Model.h"
#include "engine/sound/SoundSource.h"

void VoiceGlow::Show(Model& body, const SoundSource& voice, const std::vector<Colour>& colours) {
    // The mean height of a voice's wave at which the glow is full.
    constexpr float FullVoice = 0.12f;

    std::shift_right(loudness.begin(), loudness.end(), 1);
    loudness.front() = voice.Loudness();
    const float heard = std::min(1.0f, std::reduce(loudness.begin(), loudness.end()) / 3 / FullVoice);
    const float breath = 0.15f + 0.15f * static_cast<float>(std::sin(Game::Current()->clock.RealNow()));
    const float share = std::max(heard, breath);
    const Colour silent = colours.at(0), loud = colours.at(1);
    body.SetColour("colour", {std::lerp(silent.r, loud.r, share), std::lerp(silent.g, loud.g, share),
                              std::lerp(silent.b, loud.b, share), std::lerp(silent.a, loud.a, share)});
}
