/*
 * Carries speech both ways between this player and an online room. Arriving bytes go through
 * `Hear` into one `Utterance` for each speaking player; `Present` advances these, drops the ones
 * that are over and lets `Talk` send what the microphone gave. `FollowConnection` comes before
 * both, so that the state of an earlier visit is gone by then.
 */
#include "engine/voice/VoiceChat.h"

#include <utility>

#include "engine/network/Network.h"

VoiceChat::VoiceChat() {
    network->VoiceArrived.Listen([this](int player, std::string_view bytes) { Hear(player, bytes); });
}

bool VoiceChat::IsConnected() const {
    const RoomClient& client = network->Client();
    return client.IsOnline() && client.IsInRoom() && client.Room().Visit() != leftVisit;
}

void VoiceChat::Disconnect() {
    leftVisit = network->Room().Visit();
    FollowConnection();
}

std::shared_ptr<const LiveSound> VoiceChat::SoundOf(int player) const {
    const auto found = utterances.find(player);
    return found == utterances.end() ? nullptr : found->second.sound;
}

void VoiceChat::Present() {
    const float seconds = Game::Current()->clock.RealFrameTime();
    FollowConnection();
    for (auto& [player, utterance] : utterances)
        utterance.Advance(seconds);
    std::erase_if(utterances, [](const auto& entry) { return entry.second.IsOver(); });
    Talk(seconds);
}

void VoiceChat::Hear(int player, std::string_view bytes) {
    if (!IsConnected() || bytes.size() < 2)
        return;
    const VoicePacket packet = VoicePacket::Unpack(bytes);
    // A new utterance takes its first packet in the constructor, so `Add` is left for a known one.
    if (const auto [utterance, isNew] = utterances.try_emplace(player, packet); !isNew)
        utterance->second.Add(packet);
}

void VoiceChat::FollowConnection() {
    const int visit = IsConnected() ? network->Room().Visit() : 0;
    if (std::exchange(connectedVisit, visit) != visit) {
        heardGroups.clear();
        utterances.clear();
        microphone.reset();
        encoder.reset();
        wasTalking = false;
    }
    const std::vector<int> wanted{group, homeGroup};
    // A new visit has emptied `heardGroups`, so the groups are told once after each connection and
    // then only when they change.
    if (visit != 0 && std::exchange(heardGroups, wanted) != wanted)
        network->Client().HearGroups(wanted);
}

void VoiceChat::Talk(float seconds) {
    const bool talks = std::exchange(isTransmitting, false) && IsConnected();
    // The encoder marks that opening was tried: without a microphone, the device is asked once a
    // visit and not in every frame.
    if (std::exchange(isReady, false) && IsConnected() && !encoder && openMicrophone) {
        encoder.emplace();
        microphone = openMicrophone();
        if (!microphone)
            LogInfo("There is no microphone, so the other players don't hear this one");
    }
    if (!microphone)
        return;
    // Also while it is muted: what is said then must not go out later.
    const std::vector<std::int16_t> samples = microphone->Take(seconds);
    // In the first frame without talk `wasTalking` is still true, and `Finish` sends the packet
    // that was begun.
    if (std::exchange(wasTalking, talks) || talks)
        for (const std::string& packet : talks ? encoder->Encode(samples) : encoder->Finish())
            network->Client().SendVoice(group, packet);
}
