#pragma once

#include <string>

/// What a player without a name is called: in every language, since rooms and the web service know it so.
inline constexpr const char* Anonymous = "Anonymous";

inline std::string OrAnonymous(const std::string& name) {
    return name.empty() ? Anonymous : name;
}
