#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/sound/LiveSound.h"

/// A fiftieth of a second of speech on its way: a number that counts round and round, then Opus.
struct VoicePacket {
    static constexpr float Seconds = 0.02f;
    static constexpr int Samples = LiveSound::Rate / 50;

    std::uint8_t number = 0;
    std::string_view sound;

    std::string Pack() const { return static_cast<char>(number) + std::string(sound); }
    /// Of at least one byte.
    static VoicePacket Unpack(std::string_view bytes) {
        return {static_cast<std::uint8_t>(bytes[0]), bytes.substr(1)};
    }
};
