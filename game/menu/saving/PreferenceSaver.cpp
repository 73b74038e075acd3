/*
 * Saves the preferences from the late frame, about once a second of real time, and afterwards
 * looks whether the player has to be told of a problem. `nextSave` is what the methods share: a
 * save moves it ahead, and the two settings events put it back to 0, so that the next late frame
 * saves without waiting out the second.
 */
#include "game/menu/saving/PreferenceSaver.h"

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/menu/MainMenuController.h"

namespace {

/// Null when nothing was wrong.
const char* TextOf(Preferences::State state) {
    using enum Preferences::State;
    return state == WithoutSomeValues ? "SavedPartlyDamaged"
           : state == FromBefore      ? "SavedFromBefore"
           : state == Lost            ? "SavedLost"
                                      : nullptr;
}

}  // namespace

void PreferenceSaver::OnFirstFrame() {
    AppSettings::instance->ExperienceEarned.Add(*this, [this](int, int) { nextSave = 0; });
    AppSettings::instance->OnMineralsUpdate.Add(*this, [this] { nextSave = 0; });
}

void PreferenceSaver::OnLateFrame() {
    Game& game = *Game::Current();
    if (!game.clock.HasReachedReal(nextSave) || game.preferences.IsWriting())
        return;
    // Moved before the attempt, so that a failing save also waits: tried at 12.4, it is tried
    // again from 13.4 on, not in each frame.
    nextSave = game.clock.RealNow() + 1;
    try {
        game.preferences.SaveAside();
        isFailing = false;
    } catch (const std::exception& error) {
        // `exchange` returns the old value, so only the first failure in a row is logged; a
        // success re-arms it.
        if (!std::exchange(isFailing, true))
            LogError(std::string("Settings and progress can't be saved for now. ") + error.what());
    }
    TellPlayer();
}

void PreferenceSaver::TellPlayer() {
    const Ref<MainMenuController> menu = MainMenuController::instance;
    if (!menu)
        return;
    const auto tell = [&](const char* key) {
        menu->ShowMessage(LocalizationManager::GetText("ERROR"), LocalizationManager::GetText(key));
    };
    const Game& game = *Game::Current();
    // Without a menu the function has returned already and both flags stay unset, so the message
    // waits for one. If both problems exist, the damage is told first and the disk on a later
    // pass.
    if (const char* damage = TextOf(game.preferences.StateAtStart());
        damage && !std::exchange(hasToldOfStart, true))
        tell(damage);
    else if (game.files.HasFailed() && !std::exchange(hasToldOfDisk, true))
        tell("CannotSave");
}
