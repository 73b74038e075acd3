/*
 * Supplies 16-bit mono samples at one fixed rate, from a capture device or from a loop in memory
 * made of a file or a tone. Callers pass the seconds that went by: the loop makes as many samples
 * as fit in them, while the device hands over what it has captured and uses the time to pace its
 * attempts to reopen. ChooseMicrophone turns a setting into a function that opens the chosen kind.
 */
#include "engine/voice/Microphone.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <utility>

#include "engine/sound/LiveSound.h"
#include "engine/sound/SoundFile.h"
#include "engine/sound/SoundSystem.h"

namespace {

constexpr int Rate = LiveSound::Rate;

ALCdevice* Open() {
    if (!HasSoundSystem())
        return nullptr;
    ALCdevice* device = alcCaptureOpenDevice(nullptr, Rate, AL_FORMAT_MONO16, Rate / 2);
    if (device)
        alcCaptureStart(device);
    return device;
}

/// Follows the system's choice, also when the sound server was away for a while.
class DeviceMicrophone : public Microphone {
public:
    explicit DeviceMicrophone(ALCdevice* device) : device(device) {}
    ~DeviceMicrophone() override { Close(); }

    std::vector<std::int16_t> Take(float seconds) override {
        // A lost device is closed at once but tried again only after more than 2 seconds: with
        // calls every 0.5 seconds, at the fifth.
        if (!IsConnected()) {
            Close();
            sinceTry += seconds;
            if (sinceTry > 2) {
                device = Open();
                sinceTry = 0;
            }
        }
        if (!device)
            return {};
        ALCint count = 0;
        alcGetIntegerv(device, ALC_CAPTURE_SAMPLES, 1, &count);
        std::vector<std::int16_t> samples(static_cast<std::size_t>(count));
        if (count > 0)
            alcCaptureSamples(device, samples.data(), count);
        return samples;
    }

private:
    bool IsConnected() const {
        // If the query writes nothing, an open device counts as connected.
        ALCint isThere = device != nullptr;
        if (device)
            alcGetIntegerv(device, ALC_CONNECTED, 1, &isThere);
        return isThere == ALC_TRUE;
    }
    void Close() {
        if (device)
            alcCaptureCloseDevice(std::exchange(device, nullptr));
    }

    ALCdevice* device;
    float sinceTry = 0;
};

class LoopMicrophone : public Microphone {
public:
    LoopMicrophone(std::vector<float> loop, int rate)
        : loop(std::move(loop)), step(static_cast<double>(rate) / Rate) {}

    std::vector<std::int16_t> Take(float seconds) override {
        std::vector<std::int16_t> samples;
        // The fraction of a sample is carried over: 0.6 due gives none, and another 0.6 gives one
        // and leaves 0.2. At most one second is made up for.
        for (due += static_cast<double>(std::min(seconds, 1.0f)) * Rate; due >= 1; --due) {
            const auto before = static_cast<std::size_t>(place);
            const auto share = static_cast<float>(place - std::floor(place));
            // A place of 2.25 takes three quarters of sample 2 and one quarter of sample 3; the
            // last sample blends into the first.
            samples.push_back(
                static_cast<std::int16_t>(std::lerp(loop[before], loop[(before + 1) % loop.size()], share)));
            place = std::fmod(place + step, static_cast<double>(loop.size()));
        }
        return samples;
    }

private:
    const std::vector<float> loop;
    const double step;
    double place = 0, due = 0;
};

}  // namespace

std::unique_ptr<Microphone> OpenMicrophone() {
    ALCdevice* device = Open();
    return device ? std::make_unique<DeviceMicrophone>(device) : nullptr;
}

std::unique_ptr<Microphone> FileMicrophone(const std::string& path) {
    SoundFile file(path);
    const std::vector<std::int16_t> samples = file.Read(0, file.Length());
    // An empty loop would leave LoopMicrophone nothing to read or to wrap around.
    if (samples.empty())
        throw std::runtime_error(path + " holds no sound");
    const auto channels = static_cast<std::size_t>(file.Channels());
    std::vector<float> loop(samples.size() / channels);
    // Channels lie interleaved and are averaged: 100 and 300 of a stereo pair become 200.
    for (std::size_t i = 0; i < samples.size(); ++i)
        loop[i / channels] += static_cast<float>(samples[i]) / static_cast<float>(channels);
    return std::make_unique<LoopMicrophone>(std::move(loop), file.Rate());
}

std::unique_ptr<Microphone> ToneMicrophone(int hertz, float level) {
    // One second holds a whole number of waves for any whole hertz, so the loop closes without a
    // click.
    std::vector<float> second;
    for (int i = 0; i < Rate; ++i)
        second.push_back(32767 * level *
                         static_cast<float>(std::sin(2 * std::numbers::pi * hertz * i / Rate)));
    return std::make_unique<LoopMicrophone>(std::move(second), Rate);
}

std::function<std::unique_ptr<Microphone>()> ChooseMicrophone(const std::string& choice) {
    if (choice.empty())
        return OpenMicrophone;
    if (choice == "tone")
        return [] { return ToneMicrophone(); };
    // Opened once and dropped, so that an unusable file throws here and not when the returned
    // function is called.
    FileMicrophone(choice);
    return [choice] { return FileMicrophone(choice); };
}
