/*
 * Plays a sound for the whole room by sending its number. The senders turn a sound or name into a
 * number through the instance and end in one remote call, which PlayClipAtPoint answers in each
 * game.
 */
#include "game/spares/things/NetworkAudio.h"

#include "engine/sound/Sounds.h"

void NetworkAudio::Describe(ClassOf<NetworkAudio>& it) {
    it.Remote("PlayClipAtPoint", &NetworkAudio::PlayClipAtPoint, From::Anyone);
}

void NetworkAudio::SendPlayClipAtPoint(const Sound& clip, Vector3 position, float volume) {
    if (instance)
        SendPlayClipAtPoint(instance->GetClipId(clip), position, volume);
}

void NetworkAudio::SendPlayClipAtPoint(const std::string& clipName, Vector3 position, float volume) {
    if (instance)
        SendPlayClipAtPoint(instance->GetClipId(clipName), position, volume);
}

void NetworkAudio::SendPlayClipAtPoint(int clipId, Vector3 position, float volume) {
    if (instance)
        instance->Call(To::All, &NetworkAudio::PlayClipAtPoint, clipId, position, volume);
}

void NetworkAudio::PlayClipAtPoint(int clipId, Vector3 position, float volume) {
    const Sound clip = GetClip(clipId);
    // Anyone can send these values. NAN fails the comparison with 0, and a volume of 1000 is
    // played as 1.
    if (!clip.IsNone() && position.IsFinite() && volume > 0)
        sounds->PlayAt(clip, position, std::min(volume, 1.0f));
}
