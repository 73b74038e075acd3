/*
 * Writes the high half of each byte first, taken as unsigned: 0xE9 picks digits 14 and 9.
 */
#include "engine/text/Hex.h"

std::string Hex(std::string_view bytes) {
    std::string text;
    for (const unsigned char byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}
