/*
 * Takes the first non-empty locale variable and cuts it before its territory, encoding or
 * modifier: "zh_TW.UTF-8" becomes "zh", "ko" stays whole.
 */
#include "game/foundation/language/SystemLanguage.h"

#include <cstdlib>

std::string SystemLanguage() {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(variable); value && *value) {
            // Such as "zh_TW.UTF-8".
            const std::string locale = value;
            return locale.substr(0, locale.find_first_of("_.@"));
        }
    return "";
}
