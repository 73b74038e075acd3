#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/sound/LiveSound.h"

/// A piece of speech on its way: a number that counts round and round, then Opus.
struct VoicePacket {
    /// Shorter ones would be heard sooner, but their headers would weigh as much as their sound.
    static constexpr int Samples = LiveSound::Rate * 60 / 1000;
    static constexpr float Seconds = static_cast<float>(Samples) / LiveSound::Rate;

    std::uint8_t number = 0;
    std::string_view sound;

    std::string Pack() const { return static_cast<char>(number) + std::string(sound); }
    /// Of at least one byte.
    static VoicePacket Unpack(std::string_view bytes) {
        return {static_cast<std::uint8_t>(bytes[0]), bytes.substr(1)};
    }
};
