/*
 * Fades level music from one track to the next with two sound sources on the same object. PlayClip
 * finds a track and sets the volume to aim for, Play moves the old music over to `leaving` and
 * starts the new one on the other source, and OnFrame shifts both volumes. OnCreated has to run
 * first, since it provides both sources.
 */
#include "game/foundation/sound/LevelMusicManager.h"

#include <algorithm>
#include <utility>

#include "engine/objects/SceneObject.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"

void LevelMusicManager::Describe(ClassOf<LevelMusicManager>& it) {
    it.Field("audioTracks", &LevelMusicManager::audioTracks);
    it.Field("alwaysOnMusic", &LevelMusicManager::alwaysOnMusic);
    it.Method("PlayClip", &LevelMusicManager::PlayClip);
    it.Method("StopMusic", &LevelMusicManager::StopMusic);
}

void LevelMusicManager::AudioTrack::Describe(ClassOf<AudioTrack>& it) {
    it.Field("key", &AudioTrack::key);
    it.Field("track", &AudioTrack::track);
    it.Field("volume", &AudioTrack::volume);
    it.Field("loop", &AudioTrack::loop);
}

void LevelMusicManager::OnCreated() {
    // A later manager leaves the first one registered but still sets up its own sources.
    if (!instance)
        instance = *this;
    audioSource = object.Get<SoundSource>();
    volume = audioSource->volume;
    leaving = object.Add<SoundSource>();
    leaving->group = audioSource->group;
}

void LevelMusicManager::OnFrame() {
    constexpr float SecondsToFade = 1.5f;
    if (alwaysOnMusic)
        return;
    // At volume 0.6 a frame of 0.05 seconds gives a step of 0.02, so the rise takes 1.5 seconds.
    // The old track falls by the same step and takes longer if it was louder.
    const float step = volume * Game::Current()->clock.RealFrameTime() / SecondsToFade;
    audioSource->volume = std::min(audioSource->volume + step, volume);
    leaving->volume = std::max(leaving->volume - step, 0.0f);
    if (leaving->volume == 0)
        leaving->Stop();
}

void LevelMusicManager::PlayClip(const std::string& tag) {
    const AudioTrack* track = GetMusicTrack(tag);
    if (alwaysOnMusic || !track)
        return;
    // Players talk to each other.
    const bool areOthersHere = AppSettings::instance && AppSettings::instance->GameMode ==
                                                            AppSettings::GameNetWorkModeTypes::MultiPlayer;
    // Set before the branch because Play reads it. Music that merely goes on rises to it frame by
    // frame, or drops to it at once if it was louder.
    volume = areOthersHere ? track->volume / 2 : track->volume;
    // Where waves overlap, each asks for the same music again.
    if (IsPlaying() && audioSource->loop && audioSource->Clip() == track->track)
        audioSource->loop = track->loop;
    else
        Play(*track);
}

void LevelMusicManager::StopMusic() {
    if (!alwaysOnMusic)
        Leave();
}

void LevelMusicManager::Play(const AudioTrack& track) {
    Leave();
    // Rises from 0 only if something is fading out; after silence the track starts at full volume.
    audioSource->volume = leaving->IsPlaying() ? 0 : volume;
    audioSource->loop = track.loop;
    audioSource->SetClip(track.track);
    // A loop that was never left has no entry yet, and the lookup creates one with 0, the
    // beginning.
    audioSource->PlayFrom(track.loop ? places[track.track.name] : 0);
}

void LevelMusicManager::Leave() {
    if (!IsPlaying())
        return;
    // Noted before the swap, while `audioSource` still holds the old music.
    if (audioSource->loop)
        places[audioSource->Clip().name] = audioSource->Time();
    // The source that was fading until now becomes `audioSource` and is cut off, free for the next
    // track. The old music keeps its position and volume and fades from there.
    std::swap(audioSource, leaving);
    audioSource->Stop();
}

bool LevelMusicManager::IsPlaying() const {
    return audioSource->IsPlaying();
}

const LevelMusicManager::AudioTrack* LevelMusicManager::GetMusicTrack(const std::string& tag) const {
    return FindIn(audioTracks, &AudioTrack::key, tag);
}
