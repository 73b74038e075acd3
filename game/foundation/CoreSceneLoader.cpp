/*
 * Restarts the active scene by loading it again under its own name, after setting the game's state
 * back to waiting for the start.
 */
#include "game/foundation/CoreSceneLoader.h"

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "game/foundation/settings/AppSettings.h"

void CoreSceneLoader::Describe(ClassOf<CoreSceneLoader>& it) {
    it.Method("ReloadCurrentLevel", &CoreSceneLoader::ReloadCurrentLevel);
}

void CoreSceneLoader::ReloadCurrentLevel() {
    AppSettings::instance->gameState = GameState::WaitingToStart;
    Scenes& scenes = Game::Current()->scenes;
    scenes.LoadInBackground(scenes.Active().Name());
}
