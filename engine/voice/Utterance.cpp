#include "engine/voice/Utterance.h"

#include <opus/opus.h>

#include <algorithm>
#include <array>
#include <stdexcept>

namespace {

/// Long enough for the packet after a lost one to have come, which has a copy of it.
constexpr float FirstWait = 1.5f * VoicePacket::Seconds;
/// More than this would be heard too late to answer.
constexpr std::size_t MostWaiting = 6;
constexpr int MostStarved = 2;

}  // namespace

Utterance::Utterance(const VoicePacket& first)
    : opus(opus_decoder_create(LiveSound::Rate, 1, nullptr), opus_decoder_destroy),
      dueNumber(first.number),
      untilDue(FirstWait) {
    if (!opus)
        throw std::runtime_error("The voice decoder can't be started");
    Add(first);
}

void Utterance::Add(const VoicePacket& packet) {
    const auto ahead = static_cast<std::int8_t>(packet.number - dueNumber);
    if (ahead < 0)
        return;
    const auto place = static_cast<std::size_t>(ahead);
    packets.resize(std::max(packets.size(), place + 1));
    packets[place] = packet.sound;
    while (packets.size() > MostWaiting)
        DropFirst();
}

void Utterance::Advance(float seconds) {
    for (untilDue -= seconds; untilDue <= 0 && !IsOver(); untilDue += VoicePacket::Seconds)
        PlayNext();
}

bool Utterance::IsOver() const {
    return starved > MostStarved;
}

void Utterance::PlayNext() {
    // The due one keeps its turn, so a line that has become slower gets a longer wait.
    if (packets.empty()) {
        ++starved;
        Decode("", false);
        return;
    }
    starved = 0;
    const bool isOfNext = packets[0].empty() && packets.size() > 1;
    Decode(packets[isOfNext ? 1 : 0], isOfNext);
    DropFirst();
}

void Utterance::Decode(const std::string& bytes, bool isOfNext) {
    std::array<std::int16_t, VoicePacket::Samples> samples{};
    const auto* data = bytes.empty() ? nullptr : reinterpret_cast<const unsigned char*>(bytes.data());
    const int count = opus_decode(opus.get(), data, static_cast<opus_int32>(bytes.size()), samples.data(),
                                  VoicePacket::Samples, isOfNext);
    if (count != VoicePacket::Samples)
        samples.fill(0);
    sound->Write(samples);
}

void Utterance::DropFirst() {
    packets.pop_front();
    ++dueNumber;
}
