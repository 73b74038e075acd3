/*
 * Walks the text from one '=' to the next, copies what lies between, and puts "..." for the value
 * where the word before the sign is a listed name.
 */
#include "game/foundation/log/WithoutSecrets.h"

#include <algorithm>
#include <array>
#include <cctype>

#include "engine/text/Utf8.h"

namespace {

/// In lower case.
constexpr std::array<std::string_view, 8> secrets{"hash",     "uid", "accessid", "itchid",
                                                  "oculusid", "key", "password", "token"};
constexpr std::string_view EndsOfValue = "& \t\r\n\"'<>#";

bool EndsWithSecretName(std::string_view text) {
    std::size_t start = text.size();
    // The whole run of letters and digits before the sign must match: "user_key" ends in "key" and
    // does, "monkey" doesn't.
    while (start > 0 && std::isalnum(static_cast<unsigned char>(text[start - 1])))
        --start;
    return std::ranges::find(secrets, LowerCase(text.substr(start))) != secrets.end();
}

}  // namespace

std::string WithoutSecrets(std::string_view text) {
    std::string safe;
    for (std::size_t sign; (sign = text.find('=')) != text.npos;) {
        const bool isSecret = EndsWithSecretName(text.substr(0, sign));
        safe += text.substr(0, sign + 1);
        text.remove_prefix(sign + 1);
        if (isSecret) {
            safe += "...";
            // A value that runs to the end of the text gives npos, which is more than may be
            // removed; the minimum takes just the rest.
            text.remove_prefix(std::min(text.find_first_of(EndsOfValue), text.size()));
        }
    }
    return safe += text;
}
