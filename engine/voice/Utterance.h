#pragma once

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
    /// Without any bytes it guesses. `isOfNext` takes the rough copy from the packet after the one that is
    /// due.
    void Decode(const std::string& bytes, bool isOfNext);
    void DropFirst();

    std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> opus;
    /// From the one that is due on; empty where one is missing.
    std::deque<std::string> packets;
    std::uint8_t dueNumber;
    float untilDue;
    /// How often in a row no packet was there.
    int starved = 0;
};
