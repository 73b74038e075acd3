#pragma once

#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundVoices.h"

/// Stands in for the loudspeakers and records what they would play, at any pace.
class SoundRecorder : public SoundDevice {
public:
    static constexpr int Rate = 44100;

    /// Loudspeakers limit what is louder than full scale.
    explicit SoundRecorder(bool isLimited = false);

    void Play(std::vector<HeardSound> heard) override { sounds = std::move(heard); }
    void UseHeadphones(bool on) override { voices.UseHeadphones(on); }
    /// The next seconds of what is heard, left and right in turn.
    std::vector<float> Record(float seconds);

private:
    struct ALCdevice_struct* device;
    SoundVoices voices;
    std::vector<HeardSound> sounds;
};
