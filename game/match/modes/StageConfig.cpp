/*
 * Bakes the walkable ways of a section that joins during the match, and picks the waves a stage is
 * played with. The waves are worked out afresh at each call, from the file for the difficulty or
 * else from the stage's own list. They are matched with the enemy kinds of the present hub's
 * director, so hub and director must exist before they are asked for.
 */
#include "game/match/modes/StageConfig.h"

#include "engine/paths/WalkArea.h"
#include "engine/time/Routine.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/match/GameControllerBase.h"

void StageConfig::Describe(ClassOf<StageConfig>& it) {
    it.Inherits<WaveFiles>();
    it.Field("mainBase", &StageConfig::mainBase);
    it.Field("playerSpawnPoints", &StageConfig::playerSpawnPoints);
    it.Field("dropPoints", &StageConfig::dropPoints);
    it.Field("mineralSpots", &StageConfig::mineralSpots);
    it.Field("possibleSpawnerLocations", &StageConfig::possibleSpawnerLocations);
    it.Field("waves", &StageConfig::waves);
    it.Field("attackGroups", &StageConfig::attackGroups);
    it.Field("externalSpawn", &StageConfig::externalSpawn);
    it.Field("levelNavMesh", &StageConfig::levelNavMesh);
    it.Field("dynamicNavMesh", &StageConfig::dynamicNavMesh);
    it.Field("startSnapPoint", &StageConfig::startSnapPoint);
    it.Field("endSnapPoint", &StageConfig::endSnapPoint);
}

void StageConfig::InitLevel() {
    if (dynamicNavMesh)
        Start(BuildWays());
}

Routine StageConfig::BuildWays() {
    const Ref<LoadingCompositorManager> screen = LoadingCompositorManager::instance;
    if (screen)
        screen->ShowLoadingScreen();
    // The bake holds its frame, so the screen has to be drawn before.
    co_await NextFrame();
    if (levelNavMesh)
        levelNavMesh->Bake();
    if (screen)
        screen->HideLoadingScreen();
}

std::vector<Wave> StageConfig::GetWavesByDifficulty() const {
    const std::vector<std::string>& kinds = GameControllerBase::instance->waveManager->enemyKinds;
    const std::vector<Wave> ofFile = PlayableWaves(ReadWaves().value_or(WaveManagerConfig()).waves, kinds);
    // The choice falls after the sifting: a file whose three waves all can't be played counts like
    // no file. The result may still be empty.
    return ofFile.empty() ? PlayableWaves(waves, kinds) : ofFile;
}
