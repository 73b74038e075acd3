#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/sound/Sound.h"

class SoundSource;

/// The music of a level, which follows the match: "desert" while it is calm, "combat", "victory". Tracks fade
/// into each other, and loops go on where they were left.
class LevelMusicManager : public Component {
public:
    static void Describe(ClassOf<LevelMusicManager>& it);

    static inline Instance<LevelMusicManager> instance;

    struct AudioTrack {
        std::string key;
        Sound track;
        float volume = 1;
        bool loop = false;

        static void Describe(ClassOf<AudioTrack>& it);
    };
    /// First the calm one, then that for combat: maps may bring their own for these two.
    std::vector<AudioTrack> audioTracks;
    /// The scene plays its own music, whatever happens.
    bool alwaysOnMusic = false;

    /// Without such a track the music goes on as it is, and so does a loop that is playing already.
    void PlayClip(const std::string& tag);
    void StopMusic();
    bool IsPlaying() const;
    /// Null when there is none.
    const AudioTrack* GetMusicTrack(const std::string& tag) const;

private:
    void OnCreated() override;
    void OnFrame() override;

    void Play(const AudioTrack& track);
    /// Lets what is playing fade away.
    void Leave();

    Ref<SoundSource> audioSource;
    /// Plays the track before while it fades.
    Ref<SoundSource> leaving;
    /// What `audioSource` rises to.
    float volume = 1;
    /// How far into each loop the music was when it changed, in seconds by the name of the sound.
    std::map<std::string, float> places;
};
