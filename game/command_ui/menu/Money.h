#pragma once

#include <string>

#include "game/foundation/language/LocalizationManager.h"

/// Minerals as the menu writes them: "$1,250".
inline std::string Money(float minerals) {
    return "$" + LocalizationManager::GetNumber(minerals);
}
