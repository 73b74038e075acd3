#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>

#include "engine/voice/VoicePacket.h"

struct OpusDecoder;

/// What one player says without a pause. Its packets come unevenly, out of order or not at all; they wait
/// here a moment, and become an even sound in which the gaps are filled.
class Utterance {
public:
    explicit Utterance(const VoicePacket& first);

    void Add(const VoicePacket& packet);
    /// Writes as much sound as real time has passed.
    void Advance(float seconds);
    /// Nothing has come for a while.
    bool IsOver() const;

    const std::shared_ptr<LiveSound> sound = std::make_shared<LiveSound>();

private:
    void PlayNext();
    using Piece = std::array<std::int16_t, VoicePacket::Samples>;

    Piece TakeNext();
    /// Without any bytes it guesses. `isOfNext` takes the rough copy from the packet after the one that is
    /// due.
    Piece Decode(const std::string& bytes, bool isOfNext);
    /// More packets wait than the line needs, as after a hiccup: then one is spoken into the next.
    bool IsLate();
    void DropFirst();

    std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> opus;
    /// From the one that is due on; empty where one is missing.
    std::deque<std::string> packets;
    std::uint8_t dueNumber;
    float untilDue;
    /// How often in a row no packet was there.
    int starved = 0;
    /// The fewest packets that were left waiting since `IsLate` last had an answer, and for how many turns.
    std::size_t leastWaiting = 0;
    int turns = 0;
};
