/*
 * Random bytes are marked as a version 4 GUID and written in five groups of lower-case digits. The
 * check wants that grouping and case but does not look at the version, and upper-case digits fail
 * it.
 */
#include "engine/text/Guid.h"

#include <random>
#include <regex>

#include "engine/text/Hex.h"

std::string NewGuid() {
    std::random_device system;
    std::string bytes;
    while (bytes.size() < 16)
        bytes += static_cast<char>(system());
    // The marks of a random one: version 4, variant 1.
    bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);
    bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
    std::string text = Hex(bytes);
    // The places count the dashes already put in, so they must rise; the groups become 8, 4, 4, 4
    // and 12 digits.
    for (const std::size_t place : {8, 13, 18, 23})
        text.insert(place, 1, '-');
    return text;
}

bool IsGuid(const std::string& name) {
    static const std::regex form("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}");
    return std::regex_match(name, form);
}
