/*
 * Asks in each frame what the owner of the object is saying and keeps the `SoundSource` on that
 * sound. `Play` makes the change when an utterance begins, gives way to another or ends, and when
 * the component is disabled.
 */
#include "engine/voice/VoiceSpeaker.h"

#include "engine/network/NetworkView.h"
#include "engine/voice/VoiceChat.h"

void VoiceSpeaker::Describe(ClassOf<VoiceSpeaker>& it) {
    it.Field("source", &VoiceSpeaker::source);
}

std::vector<float> VoiceSpeaker::Samples(int count) const {
    return playing ? playing->Latest(count) : LiveSound().Latest(count);
}

void VoiceSpeaker::OnCreated() {
    if (!source)
        source = object.Get<SoundSource>();
    if (!source)
        LogError(Path() + " needs a SoundSource");
}

void VoiceSpeaker::OnFrame() {
    const Ref<NetworkView> view = object.GetAbove<NetworkView>();
    Play(view ? voiceChat->SoundOf(view->Owner()) : nullptr);
}

void VoiceSpeaker::Play(std::shared_ptr<const LiveSound> sound) {
    const bool isAnother = playing != sound;
    playing = std::move(sound);
    if (!source)
        return;
    // Also starts a source again that has stopped while the same utterance goes on.
    if (playing && (isAnother || !source->IsPlaying()))
        source->PlayLive(playing);
    else if (isAnother)
        source->Stop();
}
