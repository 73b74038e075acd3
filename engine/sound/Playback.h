#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"
#include "engine/sound/SoundSettings.h"

class LiveSound;
class SoundFile;
class SoundSource;

/// A sound under way, from the call that starts it until its last echo.
class Playback {
public:
    Playback(std::uint64_t number, std::string path, float length);
    ~Playback();

    const std::uint64_t number;
    const std::string path;
    /// In seconds.
    const float length;
    /// The same for all takes of a sound.
    std::string kind;
    /// In place of the file; then it never ends by itself.
    std::shared_ptr<const LiveSound> live;

    /// Gives the settings and the place; none for a sound that was left alone at its place.
    Ref<SoundSource> source;
    /// It is the clip of its source, which says whether it loops.
    bool isClip = false;
    /// Beside those of the source.
    float volume = 1, pitch = 1;

    /// As of this frame.
    SoundSettings settings;
    Vector3 place;
    bool loops = false;
    /// No device has heard of it yet.
    bool isNew = true;
    /// Others like it began at the same moment, and it is not heard.
    bool isDrowned = false;

    /// To be called once the rest is known.
    void Start(float secondsFromNow = 0);
    /// Only before a device has heard of it.
    void GoTo(float seconds) { time = std::clamp(seconds, 0.0f, length); }
    void Follow();
    void Advance(float seconds);
    void Stop();
    /// Seconds into the sound.
    double Time() const { return time; }
    bool IsWaiting() const { return wait > 0; }
    bool IsOver() const;
    /// A device plays a little behind the game, so a sound that has come to its end is kept for a moment.
    bool IsForgotten() const { return isStopped || secondsOver > 0.25f; }

    // See `SoundSource`.
    std::array<float, 64> Spectrum();
    float Loudness();

private:
    /// Of the left side, from now on.
    std::vector<float> Samples(float seconds);

    float wait = 0;
    double time = 0;
    float secondsOver = 0;
    bool isStopped = false;
    /// Opened when somebody wants its samples.
    std::unique_ptr<SoundFile> file;
};
