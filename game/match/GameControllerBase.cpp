#include "game/match/GameControllerBase.h"

#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"

void GameControllerBase::Describe(ClassOf<GameControllerBase>& it) {
    it.Inherits<MatchRoster>();
    it.Field("waveManager", &GameControllerBase::waveManager);
    it.Field("matchTimer", &GameControllerBase::matchTimer);
    it.Event("GameStarted", &GameControllerBase::GameStarted);
    it.Remote("StartGame", &GameControllerBase::StartGame, From::Anyone);
    it.Remote("PauseGame", &GameControllerBase::PauseGame, From::Master);
    it.Remote("ResetGame", &GameControllerBase::ResetGame, From::Master);
    it.Remote("GetRoomProperties", &GameControllerBase::GetRoomProperties, From::Master);
}

void GameControllerBase::OnCreated() {
    instance = *this;
    network->MasterChanged.Add(*this, [this] { masterLeft = true; });
}

void GameControllerBase::StartGameBase() {
    AppSettings::instance->gameState = GameState::GameInProgress;
    SetRoomPropertiesFromConfig();
    Call(To::All, &GameControllerBase::StartGame);
}

void GameControllerBase::SetRoomPropertiesFromConfig() {
    const AppSettings& settings = *AppSettings::instance;
    network->Client().SetRoomProperties(
        {RoomKeys::GameType.Is(settings.gameType), RoomKeys::DurationType.Is(settings.durationType),
         RoomKeys::WaveTrigger.Is(settings.waveTrigger), RoomKeys::GameState.Is(settings.gameState),
         RoomKeys::FillBots.Is(settings.fillPvPWithBots)});
}

void GameControllerBase::StartGame() {
    AppSettings::instance->gameState = GameState::GameInProgress;
    if (network->Caller().isMaster)
        Game::Current()->clock.scale = 1;
    matchStarted = true;
    GameStarted.Raise();
}

void GameControllerBase::PauseGame() {
    matchStarted = false;
    Game::Current()->clock.scale = 0;
}

void GameControllerBase::GetRoomProperties() {
    TakeMode(NetUtils::RoomProperties());
    if (const std::optional<float> seconds = RoomKeys::Timer.Read(); seconds >= 0)
        matchTimer = *seconds;
}
