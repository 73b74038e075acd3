#pragma once

#include <vector>

#include "engine/maths/Colour.h"

class Model;
class SoundSource;

/// The light of a hologram: it follows a voice, and breathes while that is silent.
class VoiceGlow {
public:
    /// Once a frame. The colours are that of silence and that of a loud voice.
    void Show(Model& body, const SoundSource& voice, const std::vector<Colour>& colours);

private:
    /// As it has been lately.
    float loudness = 0;
};
