/*
 * Brings the settings and the room back to waiting for a match. This happens half a second after
 * the first frame, and again whenever a start is cancelled or the master changes, so it has to
 * bear being repeated. Each player resets their own settings, while the master alone writes to the
 * room.
 */
#include "game/multiplayer/sessions/GameControllerLobby.h"

#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"
#include "game/multiplayer/sessions/MapHandShake.h"
#include "game/multiplayer/sessions/SessionProperties.h"

namespace {

constexpr float MineralsToPlayWith = 30000;

MapHandShake& HandShake() {
    return *CorePhotonLauncher::instance->object.Get<MapHandShake>();
}

}  // namespace

void GameControllerLobby::Describe(ClassOf<GameControllerLobby>& it) {
    it.Method("BackToMainMenu", &GameControllerLobby::BackToMainMenu);
}

void GameControllerLobby::OnFirstFrame() {
    Delay(0.5f, &GameControllerLobby::InitLobby);
    HandShake().Cancelled.Add(*this, &GameControllerLobby::InitLobby);
    // The master before may have left with a level written into the room, and nobody asked yet.
    network->MasterChanged.Add(*this, &GameControllerLobby::InitLobby);
}

void GameControllerLobby::InitLobby() {
    AppSettings& settings = *AppSettings::instance;
    GameControllerBase::instance->purse.minerals = MineralsToPlayWith;
    settings.FriendlyFire = true;
    // A start that is under way needs the level written into the room, which the reset below would
    // replace with the lobby. If it is cancelled, `Cancelled` calls this method again.
    if (HandShake().IsUnderWay())
        return;
    settings.gameState = GameState::WaitingToStart;
    settings.currentPlanetID = -1;
    if (!network->Room().IsMaster())
        return;
    // Takes the game state from the settings, so it has to come after they are reset above. The
    // bot count is removed altogether, whereas the planet stays as an empty text.
    network->Client().SetRoomProperties({RoomKeys::Level.Is(LobbyLevel),
                                         RoomKeys::GameState.Is(settings.gameState),
                                         RoomKeys::BotCount.IsGone(), RoomKeys::PlanetId.Is("")});
    // The last match may have sized the room for its own map.
    CorePhotonLauncher::instance->SizeRoomFor({LobbyLevel});
}

void GameControllerLobby::BackToMainMenu() {
    CorePhotonLauncher::LeaveSession();
}
