/*
 * Translates what a map's record says in words: texts of the game's own maps go through the
 * localization, and the name of a difficulty becomes its value.
 */
#include "game/world/map/MapWords.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/world/map/MapFolder.h"

std::string WordsOfMap(const std::string& uid, const std::string& words) {
    return IsOfGame(uid) ? LocalizationManager::GetText(words) : words;
}

MatchSettings::Difficulty DifficultyOfMap(const std::string& name) {
    using enum MatchSettings::Difficulty;
    // As older editors call it.
    if (name == "Advanced")
        return Hard;
    // `ValueOf` gets listed names alone. An empty name then falls through to Normal, and an
    // unknown one to the setting.
    if (Contains(MatchSettings::DifficultyNames, name))
        return ValueOf<MatchSettings::Difficulty>(name);
    return name.empty() ? Normal : AppSettings::instance->defaultDifficulty;
}
