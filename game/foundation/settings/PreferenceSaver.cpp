/*
 * Saves the preferences about once a second of real time, logs when saving begins to fail, and
 * warns the player once.
 */
#include "game/foundation/settings/PreferenceSaver.h"

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/menu/MainMenuController.h"

void PreferenceSaver::OnLateFrame() {
    Game& game = *Game::Current();
    if (!game.clock.HasReachedReal(nextSave))
        return;
    // Set before the attempt, so a failing save also waits its second.
    nextSave = game.clock.RealNow() + 1;
    try {
        game.preferences.Save();
        isFailing = false;
    } catch (const std::exception& error) {
        // One entry for each run of failures; a save that succeeds resets it.
        if (!std::exchange(isFailing, true))
            LogError(std::string("Settings and progress can't be saved for now. ") + error.what());
    }
    if (game.files.HasFailed())
        TellPlayer();
}

void PreferenceSaver::TellPlayer() {
    const Ref<MainMenuController> menu = MainMenuController::instance;
    // Without a menu hasTold stays false, and a later call tries again.
    if (menu && !std::exchange(hasTold, true))
        menu->ShowMessage(LocalizationManager::GetText("ERROR"), LocalizationManager::GetText("CannotSave"));
}
