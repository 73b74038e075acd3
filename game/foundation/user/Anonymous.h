#pragma once

#include <string>

#include "game/foundation/language/LocalizationManager.h"

/// What a player without a name is called: in every language, since rooms and the web service know it so.
inline constexpr const char* Anonymous = "Anonymous";

inline std::string OrAnonymous(const std::string& name) {
    return name.empty() ? Anonymous : name;
}

/// As players read a name: the one for all without a name is translated, also with the number that it gets in
/// a room.
inline std::string ShownName(const std::string& name) {
    const std::string common = Anonymous;
    const bool isCommon =
        name == common || (name.starts_with(common + " ") &&
                           name.find_first_not_of("0123456789", common.size() + 1) == name.npos);
    return isCommon ? LocalizationManager::GetText(common) + name.substr(common.size()) : name;
}
