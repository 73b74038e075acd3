/*
 * Moves the rules of a match between the settings and lastGame. ChooseAgain leaves out the level,
 * which MapPicker reads itself.
 */
#include "game/menu/multiplayer/LastGame.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"

void LastGame::Keep() {
    const MultiplayerMenu& menu = *MultiplayerMenu::instance;
    const AppSettings& settings = *AppSettings::instance;
    if (!menu.mapUID.empty())
        return;
    *lastGame = {.level = menu.selectedLevel, .mode = settings.gameType, .minutes = settings.GameDuration};
    // The assignment above has already reset the difficulty to none, so only an unusual one is
    // stored.
    if (settings.difficulty != settings.defaultDifficulty)
        lastGame->difficulty = settings.difficulty;
}

void LastGame::ChooseAgain() {
    AppSettings& settings = *AppSettings::instance;
    settings.gameType = lastGame->mode;
    settings.GameDuration = lastGame->minutes;
    settings.difficulty = lastGame->difficulty.value_or(settings.defaultDifficulty);
}
