#include "game/foundation/sound/LevelMusicManager.h"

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
    if (!instance)
        instance = *this;
    audioSource = object.Get<SoundSource>();
}

void LevelMusicManager::PlayClip(const std::string& tag) {
    const AudioTrack* track = GetMusicTrack(tag);
    if (alwaysOnMusic || !track)
        return;
    // Players talk to each other.
    const bool areOthersHere = AppSettings::instance && AppSettings::instance->GameMode ==
                                                            AppSettings::GameNetWorkModeTypes::MultiPlayer;
    audioSource->volume = areOthersHere ? track->volume / 2 : track->volume;
    // Where waves overlap, each asks for the same music again.
    const bool isPlayed = IsPlaying() && audioSource->loop && audioSource->Clip().name == track->track.name;
    audioSource->loop = track->loop;
    if (!isPlayed)
        audioSource->Play(track->track);
}

void LevelMusicManager::StopMusic() {
    if (!alwaysOnMusic)
        audioSource->Stop();
}

bool LevelMusicManager::IsPlaying() const {
    return audioSource->IsPlaying();
}

const LevelMusicManager::AudioTrack* LevelMusicManager::GetMusicTrack(const std::string& tag) const {
    return FindIn(audioTracks, &AudioTrack::key, tag);
}
