// What the rig does when the match goes on, and when players come and go.

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/multiplayer/voice/RoomForVoices.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/world/WorldBuilder.h"

namespace {

// Both settings must hold. The same test decides whether a bot goes when a player joins and
// whether one comes back when a player leaves, though the return also needs a place that allows
// bots.
bool FillsWithBots() {
    return AppSettings::instance->IsPlayingInVersusMode() && AppSettings::instance->fillPvPWithBots;
}

}  // namespace

// Subscribes in stages, and each missing piece ends the list: without a match controller only the
// map and the restart are heard, and without a HUD neither objectives nor waves are.
void ZelvorPlayerController::ListenToMatch() {
    if (const Ref<WorldBuilder> map = WorldBuilder::instance) {
        map->OnMapCreatedEvent.Add(*this, &ZelvorPlayerController::OnWorldBuilt);
        // A map that was finished before this subscription will not raise its event for us again,
        // so the handler is called by hand.
        if (map->worldLoaded)
            OnWorldBuilt();
    }
    if (const Ref<CoreSceneLoader> loader = CoreSceneLoader::instance)
        loader->Restarting.Add(*this, [this] { SetEditorClimber(false); });
    gameController = FindFirst<GameControllerBase>();
    if (!gameController)
        return;
    gameController->GameStarted.Add(*this, &ZelvorPlayerController::OnGameStarted);
    gameController->GameEnded.Add(*this, &ZelvorPlayerController::OnGameEnded);
    if (!HUD)
        return;
    gameController->ObjectiveChanged.Add(*HUD, &PlayerHUDController::ShowNewObjective);
    gameController->CheckPointReached.Add(*HUD, &PlayerHUDController::CheckPointReached);
    if (!gameController->waveManager)
        return;
    gameController->waveManager->WaveStartedEvent.Add(*this, &ZelvorPlayerController::OnWaveStarted);
    gameController->waveManager->WaveClearedEvent.Add(*this, &ZelvorPlayerController::OnWaveCleared);
}

void ZelvorPlayerController::OnGameStarted() {
    materializerEnabled = true;
    // Guns were tried out until now.
    LoadWeapons();
}

// Uses controller and HUD unchecked, because ListenToMatch subscribes to the waves only after it
// has found both.
void ZelvorPlayerController::OnWaveStarted() {
    if (gameController->announceWaves)
        HUD->ShowWaveStarted();
}

void ZelvorPlayerController::OnWaveCleared() {
    if (gameController->announceWaves)
        HUD->ShowWaveCleared();
}

void ZelvorPlayerController::OnGameEnded() {
    const AppSettings& settings = *AppSettings::instance;
    if (HUD && ModeNow().isDefeatToldByBoard)
        HUD->ResetPlayerDiedDelayed();
    else if (HUD)
        HUD->ResetPlayerDied();
    // The dead get up after a squad match whether it was won or lost, but in other modes only
    // after a win.
    if (gameController && settings.gameState == GameState::GameEnded &&
        (gameController->SquadModeActive() || gameController->LastGameWon) && IsDead())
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
    if (gameController && FillsWithBots())
        gameController->DestroyBotWhenPlayerConnected();
}

void ZelvorPlayerController::PlayerDisconnected(const RoomPlayer& player) {
    if (HUD)
        HUD->ShowPlayerDisconnected(player.nick);
    if (!gameController)
        return;
    // Every client refreshes its list, but only the room's master takes over the minerals. If
    // three remaining players each added a leaver's 50, the squad would gain 150.
    gameController->UpdatePlayerListDelayed(2);
    if (network->Room().IsMaster() && gameController->SquadModeActive())
        InheritMinerals(player);
    if (FillsWithBots() && PlaceRules::Here().allowsBots)
        gameController->AddBotDelayed();
}

// A squad's minerals are the sum of its members', so what a leaver had, or owed, has to stay.
void ZelvorPlayerController::InheritMinerals(const RoomPlayer& leaver) const {
    // A leaver without an entry counts as 0, and a debt is negative: a purse of 300 and a leaver
    // at -50 make 250.
    const auto minerals = static_cast<float>(PlayerKeys::Resources.Of(leaver).value_or(0));
    // Infinity or NaN would stay in the purse through every later addition.
    if (!std::isfinite(minerals))
        return;
    gameController->purse.minerals += minerals;
    gameController->SetResourcesCustomProperty();
}

// Only ever makes room. Nothing here takes it back when the player is alone again.
void ZelvorPlayerController::AdjustGameVolume() const {
    if (network->Room().Players().size() > 1)
        LeaveRoomForVoices(true);
}
