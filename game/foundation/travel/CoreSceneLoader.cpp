/*
 * Moves players between scenes, alone or as a room, and falls back to the main menu when a journey
 * fails. LoadSceneLoader notes the destination and goes to the scene between, LoadScene shows the
 * loading screen and starts Travel, and Travel waits briefly before it loads. In a room the master
 * loads for everybody, and followers stop before loading. What must survive the change of scene is
 * kept in static values for each game, because the loader itself ends with its scene.
 */
#include "game/foundation/travel/CoreSceneLoader.h"

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/time/Routine.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

/// Lets the loading screen come up for everybody before their games stall.
constexpr float SecondsBeforeLoading = 0.5f;
/// From so many players on, a level starts anew through the scene between.
constexpr std::size_t ManyPlayers = 3;

/// A player who is alone behind the screen already has nobody to wait for again.
float SecondsToWait() {
    if (network->Client().IsOnline() || !LoadingCompositorManager::instance)
        return SecondsBeforeLoading;
    // Time already spent behind the screen counts: after 0.2 s shown, 0.3 s remain. Beyond half a
    // second the result is negative.
    return SecondsBeforeLoading - LoadingCompositorManager::instance->SecondsShown();
}

// Runs while the old scene still stands, since PlaceRules::Here() decides how much is reset. Only
// in a place of the first visit does it also disconnect and set the mode and the menus again;
// elsewhere the mode stays SinglePlayer.
void PrepareForMenu() {
    // Or the next mission would begin at the stage of this one.
    *CoreSceneLoader::Checkpoint = 0;
    if (!AppSettings::instance)
        return;
    AppSettings& settings = *AppSettings::instance;
    settings.GameMode = AppSettings::GameNetWorkModeTypes::SinglePlayer;
    settings.gameState = GameState::WaitingToStart;
    if (!PlaceRules::Here().isFirstVisit)
        return;
    network->Disconnect();
    settings.DebugMode = false;
    settings.GameMode = AppSettings::GameNetWorkModeTypes::MultiPlayer;
    settings.contextualMenuEnabled = true;
    settings.weaponsMenuEnabled = true;
    settings.contextualBasicStructuresEnabled = true;
}

}  // namespace

void CoreSceneLoader::Describe(ClassOf<CoreSceneLoader>& it) {
    it.Field("CompositorVisibleOnStart", &CoreSceneLoader::CompositorVisibleOnStart);
    it.Method("LoadSceneLoader", &CoreSceneLoader::LoadSceneLoader);
    it.Method("LoadScene", &CoreSceneLoader::LoadScene);
    it.Method("LoadMainMenu", &CoreSceneLoader::LoadMainMenu);
    it.Method("ResetLevel", &CoreSceneLoader::ResetLevel);
    it.Method("ReloadCurrentLevel", &CoreSceneLoader::ReloadCurrentLevel);
    // These are called on other peers through Call, and each is registered with the master as its
    // sender.
    it.Remote("ShowLoadingScreen", &CoreSceneLoader::ShowLoadingScreen, From::Master);
    it.Remote("HideLoadingScreen", &CoreSceneLoader::HideLoadingScreen, From::Master);
    it.Remote("TakeMapOfNextLevel", &CoreSceneLoader::TakeMapOfNextLevel, From::Master);
    it.Remote("ResetLevelNetworked", &CoreSceneLoader::ResetLevelNetworked, From::Master);
    it.Remote("NetworkReloadCurrentLevel", &CoreSceneLoader::NetworkReloadCurrentLevel, From::Master);
}

void CoreSceneLoader::OnFirstFrame() {
    if (!CompositorVisibleOnStart)
        HideLoadingScreen();
}

// False for a player outside any room as well as for the master, so both load scenes themselves.
bool CoreSceneLoader::IsFollower() {
    return network->Client().IsInRoom() && !network->Room().IsMaster();
}

// The destination has to be written before the journey starts, as the scene between reads it from
// LoadSceneName. The room's level changes only for a scene that the settings list as a level.
void CoreSceneLoader::LoadSceneLoader(const std::string& sceneName) {
    *LoadSceneName = sceneName;
    // For the list of rooms, and for a master who takes over on the way.
    if (network->Room().IsMaster() && AppSettings::instance && AppSettings::instance->GetLevel(sceneName))
        RoomKeys::Level.Write(sceneName);
    LogInfo("Scene loader : " + sceneName);
    LoadScene(LoaderScene);
}

void CoreSceneLoader::LoadScene(const std::string& sceneName) {
    if (AppSettings::instance)
        AppSettings::instance->countFps = false;
    LogInfo("CoreScene Loader - Loading: " + sceneName);
    // The master raises the screen for the whole room, a player outside a room only for himself. A
    // follower's own request shows nothing yet.
    if (network->Room().IsMaster())
        Call(To::All, &CoreSceneLoader::ShowLoadingScreen);
    else if (!IsFollower())
        ShowLoadingScreen();
    Start(Travel(sceneName));
}

// The name is taken by value: the coroutine outlives the call that started it, and a reference
// could dangle after the first wait.
Routine CoreSceneLoader::Travel(std::string sceneName) {
    co_await RealSeconds(SecondsToWait());
    // Asked only after the wait, because the role may change meanwhile: a follower who has become
    // the master travels on, and one who follows now leaves the loading to the master.
    if (IsFollower())
        co_return;

    // Also for one who was still following when it asked.
    ShowLoadingScreen();
    if (network->Room().IsMaster()) {
        LogInfo("Loading for the whole room: " + sceneName);
        // Listeners clear up before the others get the map and before loading begins. The master
        // already holds the map, so it goes only to the others.
        LeavingWithRoom.Raise();
        Call(To::Others, &CoreSceneLoader::TakeMapOfNextLevel, ValueTable(*MapOfNextLevel));
        // A load that is already running is awaited and not started twice. If LoadScene refuses,
        // there is no wait and the way leads straight to the menu.
        if (network->IsLoadingScene() || network->LoadScene(sceneName))
            co_await Until([] { return !network->IsLoadingScene(); });
    } else {
        co_await Game::Current()->scenes.LoadInBackground(sceneName);
    }
    // A new scene would have ended this loader.
    FallBackToMenu();
}

void CoreSceneLoader::LoadMainMenu() {
    PrepareForMenu();
    LoadSceneLoader(MenuScene);
}

void CoreSceneLoader::LoadSyncScene(const std::string& sceneName) {
    Game::Current()->scenes.Load(sceneName);
}

// Static, so it needs no loader in the scene. It clears what was meant for the next scene, goes
// offline before loading so that the room isn't part of this journey, and skips the scene between.
void CoreSceneLoader::FallBackToMenu(const std::string& messageKey) {
    LogWarning("Back to the main menu: " + messageKey);
    PrepareForMenu();
    *MenuMessage = messageKey;
    *LoadSceneName = MenuScene;
    *ConnectingToGame = *ReloadingLevel = false;
    MapOfNextLevel->clear();
    network->PlayOffline();
    network->LoadScene(MenuScene);
}

void CoreSceneLoader::ShowLoadingScreen() {
    if (LoadingCompositorManager::instance)
        LoadingCompositorManager::instance->ShowLoadingScreen();
}

void CoreSceneLoader::HideLoadingScreen() {
    if (LoadingCompositorManager::instance)
        LoadingCompositorManager::instance->HideLoadingScreen();
}

// Every peer keeps a Checkpoint of its own, so the master has them all set theirs back.
void CoreSceneLoader::ResetLevel() {
    if (network->Room().IsMaster())
        Call(To::All, &CoreSceneLoader::ResetLevelNetworked);
}

void CoreSceneLoader::ResetLevelNetworked() {
    *Checkpoint = 0;
}

// The listeners of ChosenToRestart come before the call to all peers, since they prepare what
// those will need. Afterwards the active scene is loaded again: with two players directly, with
// three or on a first visit through the scene between.
void CoreSceneLoader::ReloadCurrentLevel() {
    if (!network->Room().IsMaster())
        return;
    AppSettings::instance->gameState = GameState::WaitingToStart;
    ChosenToRestart.Raise();
    Call(To::All, &CoreSceneLoader::NetworkReloadCurrentLevel);

    const bool isFirstVisit = PlaceRules::Here().isFirstVisit;
    if (isFirstVisit && AppSettings::instance->DebugMode)
        network->Disconnect();
    const std::string level = Game::Current()->scenes.Active().Name();
    if (isFirstVisit || network->Room().Players().size() >= ManyPlayers)
        LoadSceneLoader(level);
    else
        LoadScene(level);
}

// Runs on the master too. Restarting is raised first, while the player's view id and the old
// difficulty still stand. ReloadingLevel is set for the scene that loads next.
void CoreSceneLoader::NetworkReloadCurrentLevel() {
    Restarting.Raise();
    PlayerKeys::CViewId.Clear(network->Room().Me());
    // The room's property may come later.
    AppSettings::instance->gameState = GameState::WaitingToStart;
    // The master may have chosen another for this round.
    if (const auto difficulty = RoomKeys::Difficulty.Read(); difficulty && IsFollower())
        AppSettings::instance->difficulty = *difficulty;
    *ReloadingLevel = true;
}
