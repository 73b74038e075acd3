/*
 * Starts, ends and answers questions about the sounds that one scene object plays. The clip has a
 * single playback at a time, `ofClip`, which a new start ends and replaces, while `PlayOnce` adds
 * playbacks beside it to `others`. A sound begins only while `CanPlay` holds, and each playback is
 * given its source before it starts. A finished playback may stay where it is kept, so whether
 * something sounds is asked with `IsOver`, not by whether there is a playback.
 */
#include "engine/sound/SoundSource.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Playback.h"
#include "engine/sound/Sounds.h"

void SoundSource::Describe(ClassOf<SoundSource>& it) {
    it.Field("clip", &SoundSource::clip);
    it.Field("volume", &SoundSource::volume);
    it.Field("pitch", &SoundSource::pitch);
    it.Field("loop", &SoundSource::loop);
    it.Field("playWhenEnabled", &SoundSource::playWhenEnabled);
    it.Field("spatial", &SoundSource::spatial);
    it.Field("nearest", &SoundSource::nearest);
    it.Field("farthest", &SoundSource::farthest);
    it.Field("fadesEvenly", &SoundSource::fadesEvenly);
    it.Field("group", &SoundSource::group);
    it.Field("muted", &SoundSource::muted);
    it.Method("Play", static_cast<void (SoundSource::*)()>(&SoundSource::Play));
    it.Method("PlayAfter", &SoundSource::PlayAfter);
    it.Method("Stop", &SoundSource::Stop);
}

void SoundSource::SetClip(const Sound& sound) {
    // Setting the same clip again leaves it playing; only another one ends what sounds.
    if (clip == sound)
        return;
    if (ofClip)
        ofClip->Stop();
    clip = sound;
}

void SoundSource::Play(const Sound& sound) {
    SetClip(sound);
    Play();
}

void SoundSource::PlayAfter(float seconds) {
    // The old playback ends first, so it falls silent even when the new one can't begin, as when
    // the source is disabled.
    if (ofClip)
        ofClip->Stop();
    ofClip = Begin(clip);
    if (!ofClip)
        return;
    ofClip->isClip = true;
    ofClip->Start(seconds);
}

void SoundSource::PlayFrom(float seconds) {
    Play();
    // `Play` may have begun nothing, and then there is nothing to move.
    if (IsClipPlaying())
        ofClip->GoTo(seconds);
}

void SoundSource::PlayLive(std::shared_ptr<const LiveSound> sound) {
    if (ofClip)
        ofClip->Stop();
    if (!CanPlay())
        return;
    ofClip = sounds->Begin(std::move(sound));
    ofClip->source = *this;
    ofClip->Start();
}

void SoundSource::PlayOnce(const Sound& sound, float volume, float pitch) {
    const std::shared_ptr<Playback> playback = Begin(sound);
    if (!playback)
        return;
    // These belong to this playback alone, so the source's own volume and pitch stay as they are.
    playback->volume = volume;
    playback->pitch = pitch;
    playback->Start();
    // Finished ones are dropped here, at the next `PlayOnce`, so the list doesn't grow with each
    // shot.
    std::erase_if(others, [](const auto& other) { return other->IsOver(); });
    others.push_back(playback);
}

void SoundSource::Stop() {
    if (ofClip)
        ofClip->Stop();
    for (const auto& other : others)
        other->Stop();
}

bool SoundSource::IsPlaying() const {
    const auto isOver = [](const auto& playback) { return playback->IsOver(); };
    return IsClipPlaying() || !std::ranges::all_of(others, isOver);
}

bool SoundSource::IsClipPlaying() const {
    return ofClip && !ofClip->IsOver();
}

float SoundSource::Time() const {
    return IsClipPlaying() ? static_cast<float>(ofClip->Time()) : 0;
}

std::array<float, 64> SoundSource::Spectrum() const {
    return IsClipPlaying() ? ofClip->Spectrum() : std::array<float, 64>();
}

float SoundSource::Loudness() const {
    return IsClipPlaying() ? ofClip->Loudness() : 0;
}

void SoundSource::OnEnabled() {
    if (playWhenEnabled)
        Play();
}

bool SoundSource::CanPlay() const {
    // Others may start it from their `OnCreated`, when it is not on yet.
    return IsEnabled() && object.IsActive() && object.GetScene();
}

std::shared_ptr<Playback> SoundSource::Begin(const Sound& sound) {
    if (!CanPlay())
        return nullptr;
    // An unknown group is only worth a warning: the sound begins nevertheless.
    if (!group.empty() && !sounds->mixer.Has(group))
        LogWarning(Path() + ": the mixer has no group " + group);
    const std::shared_ptr<Playback> playback = sounds->Begin(sound);
    if (playback)
        playback->source = *this;
    return playback;
}
