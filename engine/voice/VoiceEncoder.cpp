/*
 * Cuts a stream of samples into pieces of `VoicePacket::Samples`, and encodes and numbers those
 * that are loud or closely follow a loud one. `Encode` keeps the remainder in `waiting` for its
 * next call; `Finish` fills it up with zeros and resets the encoder, so that the next word doesn't
 * build on this one.
 */
#include "engine/voice/VoiceEncoder.h"

#include <opus/opus.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <stdexcept>

#include "engine/voice/VoicePacket.h"

namespace {

constexpr int BitsInASecond = 16'000;
constexpr int ExpectedLossPercent = 10;
constexpr int TrailingPackets = 6;

bool IsSilent(std::span<const std::int16_t> samples) {
    // This is 327: a piece whose samples all stay within 326 of zero is silent.
    constexpr int Faintest = 32768 / 100;
    return std::ranges::none_of(samples, [](std::int16_t sample) { return std::abs(sample) >= Faintest; });
}

}  // namespace

VoiceEncoder::VoiceEncoder()
    : opus(opus_encoder_create(LiveSound::Rate, 1, OPUS_APPLICATION_VOIP, nullptr), opus_encoder_destroy) {
    if (!opus)
        throw std::runtime_error("The voice encoder can't be started");
    opus_encoder_ctl(opus.get(), OPUS_SET_BITRATE(BitsInASecond));
    opus_encoder_ctl(opus.get(), OPUS_SET_COMPLEXITY(5));
    // Each packet carries a rough copy of the one before.
    opus_encoder_ctl(opus.get(), OPUS_SET_INBAND_FEC(1));
    opus_encoder_ctl(opus.get(), OPUS_SET_PACKET_LOSS_PERC(ExpectedLossPercent));
}

std::vector<std::string> VoiceEncoder::Encode(std::span<const std::int16_t> samples) {
    waiting.insert(waiting.end(), samples.begin(), samples.end());
    std::vector<std::string> packets;
    std::span<const std::int16_t> left = waiting;
    for (; left.size() >= VoicePacket::Samples; left = left.subspan(VoicePacket::Samples)) {
        // A loud piece sets this to 6. The quiet ones after it count down to 5, 4, 3, 2 and 1 and
        // still go out; the sixth reaches 0 and is left out.
        trailing = IsSilent(left.first(VoicePacket::Samples)) ? std::max(trailing - 1, 0) : TrailingPackets;
        // It takes no number, so the listener doesn't wait for it as for a lost packet.
        if (trailing == 0)
            continue;
        std::array<char, 400> sound;
        const int size = opus_encode(opus.get(), left.data(), VoicePacket::Samples,
                                     reinterpret_cast<unsigned char*>(sound.data()), sound.size());
        if (size < 0)
            throw std::runtime_error(std::string("A voice can't be encoded: ") + opus_strerror(size));
        packets.push_back(VoicePacket{number++, {sound.data(), static_cast<std::size_t>(size)}}.Pack());
    }
    // `left` looks into `waiting`, so the used samples can go only after the loop.
    waiting.erase(waiting.begin(), waiting.end() - std::ssize(left));
    return packets;
}

std::vector<std::string> VoiceEncoder::Finish() {
    std::vector<std::string> packets;
    if (!waiting.empty())
        packets = Encode(std::vector<std::int16_t>(VoicePacket::Samples - waiting.size()));
    trailing = 0;
    opus_encoder_ctl(opus.get(), OPUS_RESET_STATE);
    return packets;
}
