#include "game/foundation/log/WithoutSecrets.h"

#include <algorithm>
#include <array>

#include "engine/text/Utf8.h"

namespace {

/// In lower case.
constexpr std::array<std::string_view, 8> secrets{"hash",     "uid", "accessid", "itchid",
                                                  "oculusid", "key", "password", "token"};
constexpr std::string_view EndsOfValue = "& \t\r\n\"'<>#";

bool IsSecret(std::string_view name) {
    return std::ranges::find(secrets, LowerCase(name)) != secrets.end();
}

}  // namespace

std::string WithoutSecrets(std::string_view text) {
    std::string safe;
    while (!text.empty()) {
        // Up to the name of the next value, and behind it.
        const std::size_t name = std::min(text.find_first_of("?&"), text.size() - 1) + 1;
        const std::size_t value = std::min(text.find_first_of("=?& \n", name), text.size());
        const bool isSecret =
            value < text.size() && text[value] == '=' && IsSecret(text.substr(name, value - name));
        safe += text.substr(0, isSecret ? value : name);
        text.remove_prefix(isSecret ? value : name);
        if (isSecret) {
            safe += "=...";
            text.remove_prefix(std::min(text.find_first_of(EndsOfValue), text.size()));
        }
    }
    return safe;
}
