#pragma once

#include <string>

#include "engine/text/Strings.h"
#include "game/foundation/language/LocalizationManager.h"

/// A text in the player's language, with something in the place "{0}" that it leaves: Filled("Seconds", "10")
/// is "10 s".
inline std::string Filled(const std::string& key, const std::string& part) {
    return Replaced(LocalizationManager::GetText(key), "{0}", part);
}
