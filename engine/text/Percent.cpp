/*
 * Works byte by byte in both directions, so a character of several bytes becomes several escapes
 * and any bytes survive the way there and back.
 */
#include "engine/text/Percent.h"

#include <charconv>

#include "engine/text/Hex.h"
#include "engine/text/Utf8.h"

namespace {

// Compares with ASCII ranges, so the locale cannot add letters.
bool IsSafe(char c) {
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '-' ||
           c == '_' || c == '.' || c == '~';
}

}  // namespace

std::string PercentEncoded(std::string_view text) {
    std::string encoded;
    for (const char c : text) {
        if (IsSafe(c))
            encoded += c;
        else
            encoded += '%' + UpperCase(Hex({&c, 1}));
    }
    return encoded;
}

std::optional<std::string> PercentDecoded(std::string_view text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '%') {
            decoded += text[i];
            continue;
        }
        // Behind a "%" at the very end this is an empty piece, not an error, since a start equal
        // to the size is allowed.
        const std::string_view digits = text.substr(i + 1, 2);
        unsigned char byte = 0;
        const char* last = digits.data() + digits.size();
        // Both digits must be used up: "%zz" stops at once, and "%-1" fails because an unsigned
        // number takes no minus.
        if (digits.size() < 2 || std::from_chars(digits.data(), last, byte, 16).ptr != last)
            return std::nullopt;
        decoded += static_cast<char>(byte);
        i += 2;
    }
    return decoded;
}
