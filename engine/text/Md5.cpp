/*
 * Computes the sum from a filled copy of the whole input. Mix takes its blocks in order, because
 * the four words of the state carry over from one to the next. At the end these words are written
 * with the low byte first and turned into digits.
 */
#include "engine/text/Md5.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

#include "engine/text/Hex.h"

namespace {

using State = std::array<std::uint32_t, 4>;

/// The numbers that are mixed in, one a step: the sines of 1 to 64.
std::array<std::uint32_t, 64> Sines() {
    std::array<std::uint32_t, 64> sines;
    // No sine of a whole number reaches 1, so the product stays below 2^32 and fits.
    for (int i = 0; i < 64; ++i)
        sines[i] = static_cast<std::uint32_t>(std::abs(std::sin(i + 1.0)) * 4294967296.0);
    return sines;
}

void AppendLowFirst(std::string& bytes, std::uint64_t number, int count) {
    for (int i = 0; i < count; ++i)
        bytes += static_cast<char>(number >> 8 * i);
}

void Mix(State& state, std::string_view block) {
    static const std::array<std::uint32_t, 64> sines = Sines();
    constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

    // Bytes go in as unsigned, or those from 0x80 on would spread their sign over the higher bits.
    std::uint32_t words[16] = {};
    for (int i = 0; i < 64; ++i)
        words[i / 4] |= static_cast<std::uint32_t>(static_cast<unsigned char>(block[i])) << 8 * (i % 4);

    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        std::uint32_t mixed = 0;
        int word = 0;
        switch (i / 16) {
            case 0:
                mixed = (b & c) | (~b & d);
                word = i;
                break;
            case 1:
                mixed = (d & b) | (~d & c);
                word = 5 * i + 1;
                break;
            case 2:
                mixed = b ^ c ^ d;
                word = 3 * i + 5;
                break;
            default:
                mixed = c ^ (b | ~d);
                word = 7 * i;
        }
        // The place of the word wraps at 16: step 17 gives 5 * 17 + 1 = 86, which is word 6.
        mixed += a + sines[i] + words[word % 16];
        a = d;
        d = c;
        // The old b must move to c before b changes.
        c = b;
        b += std::rotl(mixed, turns[i / 16][i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

}  // namespace

std::string Md5(std::string_view bytes) {
    // Filled up to whole blocks of 64 bytes, the last 8 of which are the length in bits.
    std::string filled(bytes);
    filled += '\x80';
    // Leaves 8 bytes free in the last block. After 3 bytes and the mark, 52 zeros lead to 56;
    // after 56 bytes and the mark, 63 zeros lead to 120, in a second block.
    filled.append((120 - filled.size() % 64) % 64, '\0');
    AppendLowFirst(filled, bytes.size() * 8, 8);

    State state{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    for (std::size_t place = 0; place < filled.size(); place += 64)
        Mix(state, std::string_view(filled).substr(place, 64));

    std::string sum;
    for (const std::uint32_t part : state)
        AppendLowFirst(sum, part, 4);
    return Hex(sum);
}
