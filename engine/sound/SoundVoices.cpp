#include "engine/sound/SoundVoices.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <utility>

#include "engine/sound/LiveSound.h"
#include "engine/sound/SoundFile.h"

namespace {

/// Makes a context the one of this thread for a while: several devices may play in one process.
class Turn {
public:
    explicit Turn(ALCcontext* context) { alcSetThreadContext(context); }
    ~Turn() { alcSetThreadContext(nullptr); }
};

/// The library knows no cut-off frequency, only what it leaves of 5000 hertz; below and above, it acts like
/// this low-pass of second order.
float LeftOf5000(float lowPass) {
    const float ratio = lowPass / 5000;
    return ratio * ratio / std::hypot(1.0f, ratio * ratio);
}

/// The library widens a sound with its radius. This one makes it as wide as the direction is short: a point
/// at length 1, all around near 0.
float RadiusFor(float length) {
    constexpr float Pi = std::numbers::pi_v<float>;
    const float width = (1 - length) * 2 * Pi;
    return width < Pi ? std::sin(width / 2) : Pi / (2 * Pi - width);
}

}  // namespace

class SoundVoices::Voice {
public:
    /// A live sound has no file.
    Voice(std::shared_ptr<SoundFile> opened, const HeardSound& sound)
        : file(std::move(opened)), path(sound.path), isBackwards(sound.pitch < 0) {
        if (file)
            next = std::clamp<std::int64_t>(std::llround(sound.time * file->Rate()), 0, file->Length());
        alGenSources(1, &source);
        alGenBuffers(BufferCount, buffers.data());
        alGenFilters(1, &filter);
        alFilteri(filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
        // Music is made for both ears; headphones would place it before the player.
        alSourcei(source, AL_DIRECT_CHANNELS_SOFT, file && file->Channels() == 2);
        alSourcef(source, AL_MAX_GAIN, 100);
        free.assign(buffers.begin(), buffers.end());
    }
    ~Voice() {
        alDeleteSources(1, &source);
        alDeleteBuffers(BufferCount, buffers.data());
        alDeleteFilters(1, &filter);
    }

    bool Suits(const HeardSound& sound) const { return path == sound.path && isBackwards == sound.pitch < 0; }

    void Play(const HeardSound& sound) {
        isLeaving = false;
        alSourcef(source, AL_GAIN, sound.level);
        alSourcef(source, AL_PITCH, std::abs(sound.pitch));
        alFilterf(filter, AL_LOWPASS_GAINHF, LeftOf5000(sound.lowPass));
        alSourcei(source, AL_DIRECT_FILTER, static_cast<ALint>(filter));
        Place(sound.direction);
        Refill(sound);
    }

    /// True at the second call. At the first it only falls silent: to be cut off would make a click.
    bool Leave() {
        alSourcef(source, AL_GAIN, 0);
        return std::exchange(isLeaving, true);
    }

private:
    static constexpr int BufferCount = 4;

    void Place(Vector3 direction) {
        const float length = std::min(direction.Length(), 1.0f);
        const bool hasPlace = length > 0.001f;
        alSourcei(source, AL_SOURCE_SPATIALIZE_SOFT, hasPlace);
        if (!hasPlace)
            return;
        direction = direction / length;
        alSource3f(source, AL_POSITION, direction.x, direction.y, -direction.z);
        alSourcef(source, AL_SOURCE_RADIUS, RadiusFor(length));
    }

    void Refill(const HeardSound& sound) {
        ALint played = 0;
        alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
        for (; played > 0; --played)
            alSourceUnqueueBuffers(source, 1, &free.emplace_back());
        const int rate = file ? file->Rate() : LiveSound::Rate;
        const bool isStereo = file && file->Channels() == 2;
        bool hasMore = false;
        while (!free.empty()) {
            const std::vector<std::int16_t> samples =
                file ? Read(rate / 10, sound.loops) : ReadLive(*sound.live);
            if (samples.empty())
                break;
            alBufferData(free.back(), isStereo ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                         static_cast<ALsizei>(samples.size() * sizeof(std::int16_t)), rate);
            alSourceQueueBuffers(source, 1, &free.back());
            free.pop_back();
            hasMore = true;
        }
        ALint state = 0;
        alGetSourcei(source, AL_SOURCE_STATE, &state);
        if (hasMore && state != AL_PLAYING)
            alSourcePlay(source);
    }

    /// The next part as it is to be played; empty at the end.
    std::vector<std::int16_t> Read(std::int64_t count, bool loops) {
        std::vector<std::int16_t> samples;
        while (count > 0) {
            const std::int64_t left = isBackwards ? next : file->Length() - next;
            if (left == 0) {
                if (!loops)
                    break;
                next = isBackwards ? file->Length() : 0;
                continue;
            }
            const std::int64_t part = std::min(count, left);
            std::vector<std::int16_t> read = file->Read(isBackwards ? next - part : next, part);
            if (isBackwards)
                Reverse(read);
            samples.insert(samples.end(), read.begin(), read.end());
            next += isBackwards ? -part : part;
            count -= part;
        }
        return samples;
    }

    /// It comes no faster than it is played, so after a gap some silence goes ahead as a cushion.
    std::vector<std::int16_t> ReadLive(const LiveSound& live) {
        constexpr std::size_t Cushion = LiveSound::Rate / 20;
        std::vector<std::int16_t> samples = live.ReadFrom(next);
        if (!samples.empty() && free.size() == BufferCount)
            samples.insert(samples.begin(), Cushion, 0);
        return samples;
    }

    void Reverse(std::vector<std::int16_t>& samples) const {
        std::ranges::reverse(samples);
        if (file->Channels() == 2)
            for (std::size_t i = 0; i < samples.size(); i += 2)
                std::swap(samples[i], samples[i + 1]);
    }

    const std::shared_ptr<SoundFile> file;
    const std::string path;
    const bool isBackwards;
    std::int64_t next = 0;
    bool isLeaving = false;
    ALuint source = 0;
    ALuint filter = 0;
    std::array<ALuint, BufferCount> buffers{};
    std::vector<ALuint> free;
};

SoundVoices::SoundVoices(ALCdevice* device, const int* attributes)
    : device(device), context(alcCreateContext(device, attributes)) {
    if (!context) {
        alcCloseDevice(device);
        throw std::runtime_error("The sound device takes no sounds");
    }
    for (; *attributes != 0; attributes += 2)
        this->attributes.insert(this->attributes.end(), attributes, attributes + 2);
    const Turn turn(context);
    // How distance makes things softer is the game's business.
    alDistanceModel(AL_NONE);
}

SoundVoices::~SoundVoices() {
    {
        const Turn turn(context);
        voices.clear();
    }
    alcDestroyContext(context);
    alcCloseDevice(device);
}

void SoundVoices::UseHeadphones(bool on) {
    if (std::exchange(hasHeadphones, on) == on)
        return;
    std::vector<int> changed = attributes;
    if (on)
        changed.insert(changed.end(), {ALC_HRTF_SOFT, ALC_TRUE});
    changed.push_back(0);
    // Where that isn't possible, it goes on as it was.
    alcResetDeviceSOFT(device, changed.data());
    // What comes from ahead is louder in them, and would go beyond full scale.
    constexpr float LessInHeadphones = 0.84f;
    const Turn turn(context);
    alListenerf(AL_GAIN, on ? LessInHeadphones : 1);
}

bool SoundVoices::AreHeard() const {
    ALCint isThere = ALC_TRUE;
    alcGetIntegerv(device, ALC_CONNECTED, 1, &isThere);
    return isThere == ALC_TRUE;
}

void SoundVoices::Play(const std::vector<HeardSound>& sounds) {
    const Turn turn(context);
    std::erase_if(voices, [&](const auto& entry) {
        const auto& [number, voice] = entry;
        const bool isHeard = std::ranges::count(sounds, number, &HeardSound::number) > 0;
        return !isHeard && (!voice || voice->Leave());
    });
    for (const HeardSound& sound : sounds)
        try {
            std::unique_ptr<Voice>& voice = voices[sound.number];
            if (!voice || !voice->Suits(sound))
                voice = std::make_unique<Voice>(sound.live ? nullptr : Open(sound.path), sound);
            voice->Play(sound);
        } catch (const std::runtime_error&) {
            // The game read the file a moment ago and logs what is wrong with it. Here it is silent.
        }
}

std::shared_ptr<SoundFile> SoundVoices::Open(const std::string& path) {
    if (const auto known = shortFiles.find(path); known != shortFiles.end())
        return known->second;
    auto file = std::make_shared<SoundFile>(path);
    if (file->IsShort())
        shortFiles.emplace(path, file);
    return file;
}
