/*
 * Renders sounds into memory instead of playing them, by a loopback device of OpenAL. Time passes
 * on it only as samples are asked for, so a recording doesn't depend on the clock.
 */
#include "engine/sound/SoundRecorder.h"

#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>

namespace {

/// Two plain loudspeakers.
struct Attributes {
    // Five pairs of key and value, and the 0 that ends them.
    ALCint list[11];

    explicit Attributes(bool isLimited)
        : list{ALC_FREQUENCY,
               SoundRecorder::Rate,
               ALC_FORMAT_CHANNELS_SOFT,
               ALC_STEREO_SOFT,
               ALC_FORMAT_TYPE_SOFT,
               ALC_FLOAT_SOFT,
               ALC_HRTF_SOFT,
               ALC_FALSE,
               ALC_OUTPUT_LIMITER_SOFT,
               isLimited,
               0} {}
};

}  // namespace

SoundRecorder::SoundRecorder(bool isLimited)
    : device(alcLoopbackOpenDeviceSOFT(nullptr)), voices(device, Attributes(isLimited).list) {}

std::vector<float> SoundRecorder::Record(float seconds) {
    std::vector<float> samples;
    for (int left = static_cast<int>(std::lround(seconds * Rate)); left > 0;) {
        // Pieces of a fiftieth of a second let the voices be brought up to date in between; 0.05
        // seconds take three, the last one half as long.
        const int count = std::min(left, Rate / 50);
        voices.Play(sounds);
        samples.resize(samples.size() + static_cast<std::size_t>(count) * 2);
        alcRenderSamplesSOFT(device, samples.data() + samples.size() - static_cast<std::size_t>(count) * 2,
                             count);
        left -= count;
    }
    return samples;
}
