#pragma once

#include <memory>
#include <vector>

#include "engine/sound/SoundSource.h"

/// Plays the voice of the player who owns its object.
class VoiceSpeaker : public Component {
public:
    static void Describe(ClassOf<VoiceSpeaker>& it);

    /// Says where and how loud; without one, that of this object.
    Ref<SoundSource> source;

    /// The owner is heard speaking, however softly the source plays it.
    bool IsPlaying() const { return bool(playing); }
    /// The last so many samples of the voice, from -1 to 1.
    std::vector<float> Samples(int count) const;

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { Play(nullptr); }

    void Play(std::shared_ptr<const LiveSound> sound);

    std::shared_ptr<const LiveSound> playing;
};
