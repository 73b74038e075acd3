#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

struct OpusEncoder;

/// Turns what a microphone hears into `VoicePacket`s, and makes none of silence.
class VoiceEncoder {
public:
    VoiceEncoder();

    /// What doesn't fill a packet waits for the next call.
    std::vector<std::string> Encode(std::span<const std::int16_t> samples);
    /// The player has stopped talking: sends the rest, and begins anew with the next word.
    std::vector<std::string> Finish();

private:
    std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> opus;
    std::vector<std::int16_t> waiting;
    std::uint8_t number = 0;
    /// How many quiet packets still go out: the soft ends of words, and short pauses.
    int trailing = 0;
};
