#include "game/match/modes/StagedMode.h"

#include "game/match/GameControllerBase.h"

void StagedMode::Describe(ClassOf<StagedMode>& it) {
    it.Field("stages", &StagedMode::stages);
    it.Field("lastStagePlayerTransform", &StagedMode::lastStagePlayerTransform);
}

void StagedMode::LoadStage(int index) {
    GameControllerBase::instance->playerSpawnLocationsA = stages.at(index)->playerSpawnPoints;
    currentLevel = index;
}
