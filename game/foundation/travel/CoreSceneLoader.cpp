#include "game/foundation/travel/CoreSceneLoader.h"

#include "engine/Game.h"
#include "engine/content/Scenes.h"

void CoreSceneLoader::Describe(ClassOf<CoreSceneLoader>& it) {
    it.Field("CompositorVisibleOnStart", &CoreSceneLoader::CompositorVisibleOnStart);
    it.Method("LoadSceneLoader", &CoreSceneLoader::LoadSceneLoader);
    it.Method("LoadScene", &CoreSceneLoader::LoadScene);
    it.Method("LoadMainMenu", &CoreSceneLoader::LoadMainMenu);
    it.Method("ResetLevel", &CoreSceneLoader::ResetLevel);
    it.Method("ReloadCurrentLevel", &CoreSceneLoader::ReloadCurrentLevel);
}

void CoreSceneLoader::LoadSceneLoader(const std::string& sceneName) {
    *LoadSceneName = sceneName;
    LoadScene(sceneName);
}

void CoreSceneLoader::LoadScene(const std::string& sceneName) {
    Game::Current()->scenes.LoadInBackground(sceneName);
}

void CoreSceneLoader::LoadMainMenu() { LoadSceneLoader(MenuScene); }

void CoreSceneLoader::LoadSyncScene(const std::string& sceneName) { Game::Current()->scenes.Load(sceneName); }

void CoreSceneLoader::FallBackToMenu(const std::string& messageKey) {
    *MenuMessage = messageKey;
    Game::Current()->scenes.LoadInBackground(MenuScene);
}

void CoreSceneLoader::ShowLoadingScreen() {}

void CoreSceneLoader::HideLoadingScreen() {}

void CoreSceneLoader::ResetLevel() {}

void CoreSceneLoader::ReloadCurrentLevel() { LoadScene(Game::Current()->scenes.Active().Name()); }
