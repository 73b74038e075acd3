#include "engine/voice/Utterance.h"

#include <opus/opus.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {

/// Long enough for the packet after a lost one to have come, which has a copy of it.
constexpr float FirstWait = 1.5f * VoicePacket::Seconds;
/// More than this would be heard too late to answer.
constexpr std::size_t MostWaiting = 6;
constexpr int MostStarved = 2;
/// So many wait behind the one that is played when the line is even: the copy of a lost one is in the next.
constexpr std::size_t EnoughWaiting = 1;
/// Half a second: long enough to tell a line that is uneven from one that is late.
constexpr int TurnsToJudge = 8;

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
        sound->Write(Decode("", false));
        return;
    }
    starved = 0;
    Piece piece = TakeNext();
    if (IsLate()) {
        const Piece next = TakeNext();
        for (std::size_t i = 0; i < piece.size(); ++i)
            piece[i] = static_cast<std::int16_t>(
                std::lerp(piece[i], next[i], static_cast<float>(i) / static_cast<float>(piece.size())));
    }
    sound->Write(piece);
}

Utterance::Piece Utterance::TakeNext() {
    const bool isOfNext = packets[0].empty() && packets.size() > 1;
    const Piece piece = Decode(packets[isOfNext ? 1 : 0], isOfNext);
    DropFirst();
    return piece;
}

bool Utterance::IsLate() {
    leastWaiting = turns == 0 ? packets.size() : std::min(leastWaiting, packets.size());
    if (++turns < TurnsToJudge)
        return false;
    turns = 0;
    return leastWaiting > EnoughWaiting;
}

Utterance::Piece Utterance::Decode(const std::string& bytes, bool isOfNext) {
    Piece samples{};
    const auto* data = bytes.empty() ? nullptr : reinterpret_cast<const unsigned char*>(bytes.data());
    const int count = opus_decode(opus.get(), data, static_cast<opus_int32>(bytes.size()), samples.data(),
                                  VoicePacket::Samples, isOfNext);
    if (count != VoicePacket::Samples)
        samples.fill(0);
    return samples;
}

void Utterance::DropFirst() {
    packets.pop_front();
    ++dueNumber;
}
