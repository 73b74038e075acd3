#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundSettings.h"

class LiveSound;
class Playback;

/// Plays sounds at the place of its object. Changed settings are heard at once. It falls silent when it is
/// disabled, and can't play then. Sounds take real time: they go on while the game is paused.
class SoundSource : public Component, public SoundSettings {
public:
    static void Describe(ClassOf<SoundSource>& it);

    bool loop = false;
    bool playWhenEnabled = false;

    const Sound& Clip() const { return clip; }
    /// Stops the old one if it is another.
    void SetClip(const Sound& sound);

    /// Plays the clip from its start, or from its end when it plays backwards.
    void Play() { PlayAfter(0); }
    void Play(const Sound& sound);
    /// Takes the place of whatever the clip was doing.
    void PlayAfter(float seconds);
    /// Begins so far into the clip.
    void PlayFrom(float seconds);
    /// Plays a sound that comes into being meanwhile; it goes on until it is stopped.
    void PlayLive(std::shared_ptr<const LiveSound> sound);
    /// Plays another sound beside the clip, once.
    void PlayOnce(const Sound& sound, float volume = 1, float pitch = 1);
    /// Ends all of it.
    void Stop();

    /// Whether anything of it sounds, or waits to.
    bool IsPlaying() const;
    /// The same for its clip alone.
    bool IsClipPlaying() const;
    /// Seconds into the clip.
    float Time() const;

    /// How strong each frequency of the clip is at this moment: bands of 375 hertz, from 0 up, where the
    /// strongest possible tone is 1.
    std::array<float, 64> Spectrum() const;
    /// The mean height of the clip's wave at this moment, from 0 to 1. Neither heeds the settings.
    float Loudness() const;

private:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

    bool CanPlay() const;
    /// Null when the sound can't play.
    std::shared_ptr<Playback> Begin(const Sound& sound);

    Sound clip;
    std::shared_ptr<Playback> ofClip;
    std::vector<std::shared_ptr<Playback>> others;
};
