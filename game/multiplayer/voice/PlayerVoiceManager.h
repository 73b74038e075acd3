#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class SoundSource;
class VisualStatus;
struct RoomPlayer;

/// The voice of one character, beside its `VoiceRecorder` and `VoiceSpeaker`. That of this player's own
/// character decides whether and to whom the player talks; those of the others show when they speak.
class PlayerVoiceManager : public Component {
public:
    static void Describe(ClassOf<PlayerVoiceManager>& it);

    // Set by the template.
    /// On the name plate, while the character is heard speaking.
    Ref<SceneObject> speakerImage;
    /// Its volume is how one player is muted for another.
    Ref<SoundSource> audioSource;
    Ref<VisualStatus> visualStatus;
    /// Seconds from one measurement of the loudness to the next.
    float updateStep = 0.2f;
    int sampleDataLength = 1024;

    /// Set by the match; everybody hears group 0.
    int teamGroup = 0;
    static int GroupOf(int team);

    /// As last measured: the mean height of the wave.
    float clipLoudness = 0;
    static bool IsSpeech(float loudness) { return loudness > 0.02f; }

    // These four change the settings too.
    void Mute() { SetMuted(true); }
    void UnMute() { SetMuted(false); }
    void TeamVoiceChatActive() { SetTeamChat(true); }
    void GlobalVoiceChatActive() { SetTeamChat(false); }

    /// For this player alone, and for as long as they are in the same room.
    void SetHeard(bool isHeard);

    // Both take a group, not the index of a team.
    void SetTeamAudioGroup(int team) { teamGroup = team; }
    void TeamChanged(int team);

    /// In a multiplayer match, connects a voice that has dropped out again, a second later.
    void CheckAndFixVoiceStatus();
    void ConnectVoice();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    /// A null pointer when they have left.
    const RoomPlayer* Speaker() const;
    /// The character is this player's own: not the room's, nor one that another player has handed over.
    bool IsLocal() const;
    void SetMuted(bool muted);
    void SetTeamChat(bool on);
    /// As the settings and the team have it.
    void PrepareVoice() const;
    void ShowSpeaking();

    float currentUpdateTime = 0;
    std::vector<float> clipSampleData;
};
