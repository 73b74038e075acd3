#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/voice/Microphone.h"
#include "engine/voice/Utterance.h"
#include "engine/voice/VoiceEncoder.h"

/// This player's talk with the others in an online room. It connects by itself to every room that is entered.
/// A `VoiceRecorder` lets the player be heard, a `VoiceSpeaker` plays another one.
class VoiceChat : public System {
public:
    VoiceChat();

    /// Asked when the player first talks in a room, or may do so at any moment; the room's end closes it
    /// again. Without any, the player is silent.
    std::function<std::unique_ptr<Microphone>()> openMicrophone;
    /// The player talks to those in this group and hears them. All hear group 0.
    int group = 0;
    /// Heard whatever `group` is, as those of one's own team; 0 for no more.
    int homeGroup = 0;

    bool IsConnected() const;
    void Connect() { leftVisit = 0; }
    /// Neither talks nor listens until `Connect` or the next room.
    void Disconnect();

    /// What the microphone hears in this frame goes out.
    void TransmitThisFrame() { isTransmitting = isReady = true; }
    /// Opens the microphone beforehand. To do so takes so long that the first syllable would be lost.
    void BeReadyToTalk() { isReady = true; }
    /// What a player is saying; a null pointer while it is silent.
    std::shared_ptr<const LiveSound> SoundOf(int player) const;

private:
    void Present() override;

    void Hear(int player, std::string_view bytes);
    /// Lets go of all that belongs to the last connection, and tells the room the group.
    void FollowConnection();
    void Talk(float seconds);

    // As `KnownRoom::Visit` counts rooms.
    int connectedVisit = 0;
    int leftVisit = 0;

    /// As the room knows them.
    std::vector<int> heardGroups;
    std::map<int, Utterance> utterances;

    bool isReady = false;
    bool isTransmitting = false;
    bool wasTalking = false;
    std::unique_ptr<Microphone> microphone;
    /// From the first attempt to talk on, with or without a microphone.
    std::optional<VoiceEncoder> encoder;
};

inline PerGame<VoiceChat> voiceChat;
