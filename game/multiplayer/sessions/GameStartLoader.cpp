/*
 * Covers the change of scenes with the loading screen, waits, and then takes one way on: to the
 * main menu at the first start, into a room, or to a named scene. Where to go is read from the
 * static values of `CoreSceneLoader`, which have to be set before this scene loads.
 */
#include "game/multiplayer/sessions/GameStartLoader.h"

#include "engine/network/Network.h"
#include "engine/time/Routine.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"

void GameStartLoader::Describe(ClassOf<GameStartLoader>& it) {
    it.Field("timeDelay", &GameStartLoader::timeDelay);
    it.Field("loadRescueIntro", &GameStartLoader::loadRescueIntro);
}

void GameStartLoader::OnCreated() {
    LogInfo("Sceneloader awake");
}

void GameStartLoader::OnFirstFrame() {
    CoreSceneLoader::instance->ShowLoadingScreen();
    Start(GoOn());
}

Routine GameStartLoader::GoOn() {
    // A frame at least, at whose end goes what only the last scene held.
    co_await RealSeconds(timeDelay);
    LoadScene();
}

void GameStartLoader::LoadScene() const {
    CoreSceneLoader& loader = *CoreSceneLoader::instance;
    // Kept in a local because the flag is cleared before connecting. Left set, it would send the
    // next pass through this scene into the room again.
    const bool isJoining = *CoreSceneLoader::ConnectingToGame;
    // A follower is brought along by the master's choice of scene and must not load one itself.
    // Who is joining still has to connect, and so goes on.
    if (CoreSceneLoader::IsFollower() && !isJoining)
        return;

    if (*CoreSceneLoader::LoadSceneName == CoreSceneLoader::FirstStart) {
        *CoreSceneLoader::LeadsToFirstBattle = loadRescueIntro;
        network->PlayOffline();
        loader.LoadMainMenu();
    } else if (isJoining) {
        *CoreSceneLoader::ConnectingToGame = false;
        CorePhotonLauncher::instance->ConnectToRoom(*CoreSceneLoader::RoomName);
    } else {
        loader.LoadScene(*CoreSceneLoader::LoadSceneName);
    }
}
