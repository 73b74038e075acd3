/*
 * Keeps the time of one sound and looks into its samples for loudness and spectrum. Start comes
 * first; then Follow takes over the source's settings and Advance moves the time by them. Both ask
 * IsOver, which decides whether a sound still follows its source, and whether passing seconds
 * count as playing or as being over.
 */
#include "engine/sound/Playback.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

#include "engine/objects/Transform.h"
#include "engine/sound/LiveSound.h"
#include "engine/sound/SoundFile.h"
#include "engine/sound/SoundSource.h"

Playback::Playback(std::uint64_t number, std::string path, float length)
    : number(number), path(std::move(path)), length(length) {}

Playback::~Playback() = default;

void Playback::Start(float secondsFromNow) {
    wait = secondsFromNow;
    // Comes before the time is set, because the pitch tells from which end to play.
    Follow();
    time = settings.pitch < 0 ? length : 0;
}

void Playback::Follow() {
    // A sound that is over no longer follows, or a pitch that turns negative could bring it back
    // to life.
    if (!source || IsOver())
        return;
    // Copied afresh, so that the factors below don't pile up from call to call.
    settings = *source;
    settings.volume *= volume;
    settings.pitch *= pitch;
    // Games compute it from speeds and quotients, which know no bounds.
    settings.pitch = std::isfinite(settings.pitch) ? std::clamp(settings.pitch, -10.0f, 10.0f) : 1;
    place = source->transform.Position();
    loops = live || (isClip && source->loop);
}

void Playback::Advance(float seconds) {
    // With 0.01 seconds left to wait, a frame of 0.016 plays 0.006 of the sound.
    const float waited = std::min(wait, seconds);
    wait -= waited;
    seconds -= waited;
    if (IsOver())
        secondsOver += seconds;
    else
        time += seconds * settings.pitch;
    // Rounding down works both ways: in a loop of 4 seconds, 4.5 becomes 0.5, and -0.5 becomes
    // 3.5.
    if (loops)
        time -= std::floor(time / length) * length;
}

void Playback::Stop() {
    if (!IsOver())
        isStopped = true;
}

bool Playback::IsOver() const {
    constexpr double Tolerance = 1e-5;  // sums of frame times are never exact
    if (isStopped || loops || wait > 0)
        return isStopped;
    return settings.pitch < 0 ? time < Tolerance : time > length - Tolerance;
}

std::array<float, 64> Playback::Spectrum() {
    constexpr float BandWidth = 375;
    // At 48000 samples a second these are 128, just enough for 64 bands. At 44100 they are 118,
    // and the last five bands stay 0.
    const std::vector<float> samples = Samples(1 / BandWidth);
    std::array<float, 64> bands{};
    for (std::size_t band = 0; band < std::min(bands.size(), samples.size() / 2); ++band) {
        const float step =
            -2 * std::numbers::pi_v<float> * static_cast<float>(band) / static_cast<float>(samples.size());
        std::complex<float> sum;
        for (std::size_t i = 0; i < samples.size(); ++i)
            sum += std::polar(samples[i], step * static_cast<float>(i));
        // A full sine wave that fits a band above the first gives 1 there.
        bands[band] = std::abs(sum) * 2 / static_cast<float>(samples.size());
    }
    return bands;
}

float Playback::Loudness() {
    const std::vector<float> samples = Samples(0.025f);
    float sum = 0;
    for (const float sample : samples)
        sum += std::abs(sample);
    return sum / static_cast<float>(samples.size());
}

std::vector<float> Playback::Samples(float seconds) {
    if (live)
        return live->Latest(static_cast<int>(std::lround(seconds * LiveSound::Rate)));
    if (!file)
        file = std::make_unique<SoundFile>(path);
    const auto rate = static_cast<float>(file->Rate());
    const std::vector<std::int16_t> read = file->Read(std::llround(time * rate), std::lround(seconds * rate));
    std::vector<float> samples;
    // Stereo samples alternate, so steps of two pick the left side.
    for (std::size_t i = 0; i < read.size(); i += static_cast<std::size_t>(file->Channels()))
        samples.push_back(static_cast<float>(read[i]) / 32768);
    return samples;
}
