#include "game/world/map/MapWords.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/world/map/MapFolder.h"

std::string WordsOfMap(const std::string& uid, const std::string& words) {
    return IsOfGame(uid) ? LocalizationManager::GetText(words) : words;
}
