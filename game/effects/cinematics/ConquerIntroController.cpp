/*
 * Eases a Conquer level for a player who has not completed it. The first frame decides once
 * whether the help applies; if it does, `SetConquerGameNotCompleted` runs at once, or when the map
 * is built if it still has to load. That step also listens for the end of the match, where
 * `UpdateLoses` counts defeats in the saved settings for the next start to read.
 */
#include "game/effects/cinematics/ConquerIntroController.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/match/GameControllerBase.h"
#include "game/match/strategist/Overmind.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/world/WorldBuilder.h"

void ConquerIntroController::Describe(ClassOf<ConquerIntroController>& it) {
    it.Field("levelName", &ConquerIntroController::levelName);
}

void ConquerIntroController::OnFirstFrame() {
    const Ref<WorldBuilder> builder = WorldBuilder::instance;
    const auto isWon = [](const std::string& level) {
        return !level.empty() && std::ranges::count(AppSettings::instance->completedLevels, level) > 0;
    };
    // A level counts as won under its map name or under the UID of the loaded world; an empty name
    // never does.
    if (!Overmind::instance || isWon(AppSettings::instance->GetMapName(levelName)) ||
        (builder && isWon(builder->currentWorld.UID)))
        return;
    if (builder && !builder->worldLoaded)
        builder->OnMapCreatedEvent.Add(*this, &ConquerIntroController::SetConquerGameNotCompleted);
    else
        SetConquerGameNotCompleted();
}

// It listens for the end of the match before the early return, so a guest still counts defeats of
// their own. A match that is already running keeps its difficulty.
void ConquerIntroController::SetConquerGameNotCompleted() {
    GameControllerBase& hub = *GameControllerBase::instance;
    Overmind::instance->allowedSentinels = false;
    hub.GameEnded.Add(*this, &ConquerIntroController::UpdateLoses);
    Saved::Read(AppSettings::conquerLossesPlayerPrefKey, losses);
    // The difficulty is the whole room's, so a guest's defeats don't count.
    if (losses < 2 || !network->Room().IsMaster() || GameControllerBase::IsRunning())
        return;
    RoomKeys::Difficulty.Write(AppSettings::Difficulty::Easy);
    hub.GetRoomPropertiesBase();
}

// The new count matters at the next start: with 1 saved, a defeat writes 2, and then `losses < 2`
// no longer holds back Easy.
void ConquerIntroController::UpdateLoses() {
    if (!GameControllerBase::instance->LastGameWon)
        Saved::Write(AppSettings::conquerLossesPlayerPrefKey, ++losses);
}
