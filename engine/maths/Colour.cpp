/*
 * Reads colours from texts, turns amounts of light into stored values, and blends. Reading tries
 * the names first and then the hexadecimal forms, which are brought to one 32-bit layout before
 * they are split.
 */
#include "engine/maths/Colour.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>

#include "engine/maths/Numbers.h"

namespace {

constexpr struct {
    std::string_view name;
    Colour colour;
} Names[] = {{"red", {1, 0, 0}}, {"green", {0, 1, 0}}};

// Setting bit 0x20 makes an ASCII capital small, so "Green" matches "green". The second text must
// be in small letters already.
bool IsSame(std::string_view text, std::string_view lowerCase) {
    return std::ranges::equal(text, lowerCase, [](char a, char b) { return (a | 0x20) == b; });
}

// The sRGB curve: a straight line for the darkest part, a power above it. Light of 0.5 gives about
// 0.735.
float GammaOf(float light) {
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}

}  // namespace

std::optional<Colour> Colour::Read(std::string_view text) {
    for (const auto& [name, colour] : Names)
        if (IsSame(text, name))
            return colour;
    // The length is tested first, so an empty text is never indexed.
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#')
        return std::nullopt;
    std::uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    // Parsing stops at the first character that is no digit, so "#FFB30G" is caught by its end
    // falling short.
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    // Without cover it is made full: FFB300 becomes FFB300FF, and the same shifts serve both
    // forms.
    if (text.size() == 7)
        bits = bits << 8 | 0xFF;
    const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
    return Colour{part(24), part(16), part(8), part(0)};
}

Colour Colour::ToGamma() const {
    return {GammaOf(r), GammaOf(g), GammaOf(b), a};
}

Colour Blend(Colour a, Colour b, float share) {
    return {Blend(a.r, b.r, share), Blend(a.g, b.g, share), Blend(a.b, b.b, share), Blend(a.a, b.a, share)};
}
