#pragma once

#include <array>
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
    /// Of the last frames, so that the glow doesn't flicker.
    std::array<float, 3> loudness{};
};
