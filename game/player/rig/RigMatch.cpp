// What the rig does when the match goes on, and when players come and go.

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/world/WorldBuilder.h"
#include "game/world/WorldEditor.h"

void ZelvorPlayerController::ListenToMatch() {
    if (const Ref<WorldBuilder> map = WorldBuilder::instance; map && !WorldEditor::instance) {
        map->OnMapCreatedEvent.Add(*this, &ZelvorPlayerController::OnWorldBuilt);
        if (map->worldLoaded)
            OnWorldBuilt();
    }
    gameController = FindFirst<GameControllerBase>();
#if 0  // TODO
    if (!gameController)
        return;
    gameController->GameStarted.Add(*this, &ZelvorPlayerController::OnGameStarted);
    if (!HUD)
        return;
    gameController->ObjectiveChanged.Add(*HUD, &PlayerHUDController::ShowNewObjective);
    gameController->CheckPointReached.Add(*HUD, &PlayerHUDController::CheckPointReached);
    gameController->waveManager->WaveStartedEvent.Add(*this, &ZelvorPlayerController::OnWaveStarted);
    gameController->waveManager->WaveClearedEvent.Add(*this, &ZelvorPlayerController::OnWaveCleared);
}

void ZelvorPlayerController::OnWaveStarted() {
    if (gameController->announceWaves)
        HUD->ShowWaveStarted();
}

void ZelvorPlayerController::OnWaveCleared() {
    if (gameController->announceWaves)
        HUD->ShowWaveCleared();
#endif
}

void ZelvorPlayerController::OnGameEnded() {
    const AppSettings& settings = *AppSettings::instance;
    if (HUD && settings.gameType == GameType::Survival)
        HUD->ResetPlayerDiedDelayed();
    else if (HUD)
        HUD->ResetPlayerDied();
    if (gameController && settings.gameState == GameState::GameEnded && /* TODO squad */ IsDead())
        RevivePlayer();
    SetEditorClimber(false);
}

void ZelvorPlayerController::NewPlayerConnected(const RoomPlayer& player) {
    AppSettings::instance->isSinglePlayer = false;
    if (HUD)
        HUD->ShowPlayerConnected(player.nick);
    if (myCharacter && myCharacter->voiceManager)
        myCharacter->voiceManager->CheckAndFixVoiceStatus();
    AdjustGameVolume();
    // TODO hub
}

void ZelvorPlayerController::PlayerDisconnected(const RoomPlayer& player) {
    if (HUD)
        HUD->ShowPlayerDisconnected(player.nick);
    // TODO hub
}

// Voices have to be heard over the battle, unless the player has set the volumes.
void ZelvorPlayerController::AdjustGameVolume() const {
    if (network->Room().Players().size() < 2)
        return;
    AppSettings& settings = *AppSettings::instance;
    if (!Saved::Has(AppSettings::sfxVolumePrefKey))
        settings.sfxLevel = 0.2f;
    if (!Saved::Has(AppSettings::musicVolumePrefKey))
        settings.musicLevel = 0.5f;
    settings.ApplySound();
}
