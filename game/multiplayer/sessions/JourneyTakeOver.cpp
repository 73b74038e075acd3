/*
 * Answers the loss of a master during a change of scene. A player who has not reached the loader
 * scene drops the loading screen and stays, while a new master inside it loads the next scene.
 */
#include "game/multiplayer/sessions/JourneyTakeOver.h"

#include "engine/network/Network.h"
#include "engine/objects/Scene.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"

void JourneyTakeOver::OnCreated() {
    network->MasterChanged.Add(*this, &JourneyTakeOver::OnMasterChanged);
}

void JourneyTakeOver::OnMasterChanged() {
    // The same news may have made this player leave.
    if (!network->Client().IsOnline())
        return;
    CoreSceneLoader& loader = *CoreSceneLoader::instance;
    const bool haveSetOut = object.GetScene()->Name() == CoreSceneLoader::LoaderScene;
    if (!haveSetOut && !loader.CompositorVisibleOnStart)
        loader.HideLoadingScreen();
    if (!haveSetOut || !network->Room().IsMaster())
        return;
    // Any client can write this property, so the settings have to know the level. Otherwise the
    // journey ends in the lobby.
    const std::string level = RoomKeys::Level.Read().value_or("");
    *CoreSceneLoader::LoadSceneName = AppSettings::instance->GetLevel(level) ? level : LobbyLevel;
    loader.LoadScene(*CoreSceneLoader::LoadSceneName);
}
