/*
 * Adds the extra starting places to the lists of both sides in the two kinds of deathmatch.
 */
#include "game/match/modes/GameControllerDeathMatch.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/world/WorldBuilder.h"

void GameControllerDeathMatch::Describe(ClassOf<GameControllerDeathMatch>& it) {
    it.RunsAfter<WaveManager>();
    it.Field("playerSpawns", &GameControllerDeathMatch::playerSpawns);
}

void GameControllerDeathMatch::OnFirstFrame() {
    const GameType type = AppSettings::instance->gameType;
    if (type != GameType::DeathMatch && type != GameType::TeamDeathMatch)
        return;
    // The map may bring the places itself, so where a WorldBuilder exists the lists are filled
    // once it reports the map as created.
    if (WorldBuilder::instance)
        WorldBuilder::instance->OnMapCreatedEvent.Add(*this, &GameControllerDeathMatch::SetupSpawnPoints);
    else
        SetupSpawnPoints();
}

void GameControllerDeathMatch::SetupSpawnPoints() {
    GameControllerBase& hub = *GameControllerBase::instance;
    // The places already listed stay, behind the new ones.
    for (auto* places : {&hub.playerSpawnLocationsA, &hub.playerSpawnLocationsB})
        places->insert(places->begin(), playerSpawns.begin(), playerSpawns.end());
}
